const SECRET_NAME = /token|key|auth|secret|sig|pass|session|uid/i

const SECRET_WORD =
  /^(private|secret|token|auth|(api|access)?key|session|uid|premium|members?|subscribers?)$/i

/** Whether an address lets in whoever knows it, as the feeds of paid podcasts do. */
export function hasSecret(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { username, password, pathname, searchParams } = new URL(address)
  const isNamed = [...searchParams.keys()].some(name => SECRET_NAME.test(name))
  return username !== '' || password !== '' || isNamed || isSecretPath(pathname)
}

/**
 * A secret in the path stands behind a word that tells what it is: "/private/4f9a81c2d07be6/feed".
 * Its length and digits tell it from the title of a page.
 */
function isSecretPath(path: string): boolean {
  const words = path.split(/[^a-z\d]+/i)
  const place = words.findIndex(word => SECRET_WORD.test(word))
  return place >= 0 && words.slice(place).some(word => word.length >= 10 && /\d/.test(word))
}

/** The same of a text that has addresses in it, as the keys of sources and items do. */
export const holdsSecret = (text: string): boolean =>
  (text.match(/https?:\/\/[^\s#]+/g) ?? []).some(hasSecret)
