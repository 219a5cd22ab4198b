import type { RelayFailure } from '@/platform/http/relay-protocol'

export class RelayError extends Error {
  constructor(
    readonly failure: RelayFailure,
    message: string,
  ) {
    super(message)
  }
}

/** Codes of the system, of Node's HTTP parser, and of the encryption, which has dozens. */
const FAILURES: [RegExp, RelayFailure][] = [
  [/^(ENOTFOUND|EAI_)/, 'noSuchHost'],
  [/^HPE_/, 'badAnswer'],
  [/^(EPROTO|ERR_SSL|ERR_TLS|UNABLE_TO)|CERT/, 'insecure'],
]

/** Tells why a connection failed. An error that is none of a connection is thrown on. */
export function relayError(error: unknown): RelayError {
  if (error instanceof RelayError) return error
  const { code, message } = error as NodeJS.ErrnoException
  if (code === undefined) throw error
  const failure = FAILURES.find(([pattern]) => pattern.test(code))?.[1]
  return new RelayError(failure ?? 'unreachable', message)
}
