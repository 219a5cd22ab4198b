/** A line that the service is asked to explain. */
export type AiAsk = {
  text: string
  lang: string
  /** The language of the explanation. */
  target: string
  /** The lines around it; absent where there are none. */
  before?: string
  after?: string
}

export type AiAnswer = {
  id: string
  meaning: string
  /** Pieces of the line, explained. */
  points: readonly { text: string; note: string }[]
  /** May be empty. */
  nuance: string
}

export type AiFailure = 'off' | 'signed-out' | 'offline' | 'refused' | 'failed' | 'bad-request'

/** The service could not be reached. */
export const AI_OFFLINE = '连不上 AI 服务，请检查网络后再试'
