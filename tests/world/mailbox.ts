import type { Sites } from './world'

const codes = new Map<string, string>()

/** Receives the sign-in codes that the account service would otherwise send by email. */
export const receiveCode = (email: string, code: string): void => void codes.set(email, code)

export const mailbox: Sites = {
  'mail.example/code': (_, response, url) =>
    response.end(codes.get(url.searchParams.get('to') ?? '') ?? ''),
}
