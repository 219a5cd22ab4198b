import { GATE_COPY, type GateKind, type GateRequest } from '@/core/gate/gate'

export type GateTexts = {
  title: string
  line: string
  /** Whether to offer more about what the server keeps. */
  help: boolean
}

const SUBSCRIBE: GateTexts = {
  title: '订阅要先登录',
  line: '订阅跟着账号走，服务器替你刷新',
  help: true,
}

/** What the sign-in sheet says, by who is asked and what they were about to do. */
export function gateTexts(asked: GateKind | null, request: GateRequest | null): GateTexts {
  if (!asked || (asked !== 'expired' && request?.kind !== 'use')) return SUBSCRIBE
  const { title } = GATE_COPY[asked]
  // Who comes back reads elsewhere what becomes of the data.
  const { line } = GATE_COPY[asked === 'returning' ? 'new' : asked]
  return { title, line, help: false }
}
