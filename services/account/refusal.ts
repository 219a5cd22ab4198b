/** What the account service answers when it doesn't do as asked. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    /** The app decides by this code what to tell the user. */
    readonly code: string,
    /** Stands in the host's log as well, so it holds nothing that the request has brought. */
    message: string = code,
  ) {
    super(message)
  }
}

/** What happens to users every day, and nobody who runs a host can mend. */
const EVERYDAY = new Set([
  'bad_jwt',
  'device_ended',
  'email_address_invalid',
  'invalid_credentials',
  'otp_expired',
  'over_email_send_rate_limit',
  'PGRST301',
  'refresh_token_not_found',
  'same_password',
  'session_not_found',
  'weak_password',
])

export const isEveryday = ({ code }: Refusal): boolean => EVERYDAY.has(code)
