const SECRET_NAME = /token|key|auth|secret|sig|pass|session|uid/i

/** Whether an address lets in whoever knows it, as the feeds of paid podcasts do. */
export function hasSecret(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { username, password, searchParams } = new URL(address)
  return username !== '' || password !== '' || [...searchParams.keys()].some(isSecretName)
}

const isSecretName = (name: string) => SECRET_NAME.test(name)

/** The same of a text that has addresses in it, as the keys of sources and items do. */
export const holdsSecret = (text: string): boolean =>
  (text.match(/https?:\/\/[^\s#]+/g) ?? []).some(hasSecret)
