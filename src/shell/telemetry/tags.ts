import { CODE_RE } from './events'

/** Returns the app's name and version as the server expects them: "android-0.1.0.12". */
export function appTag(system: string, version: string, isDev = false): string {
  const safeVersion = /^[0-9A-Za-z.]{1,12}$/.test(version) ? version : '0.0.0'
  return `${system}-${safeVersion}${isDev ? '-dev' : ''}`.slice(0, 20)
}

/** Returns a route's name without the item: "(tabs)/(subs)/player/[id]" becomes "player.id". */
export function screenCode(route: string): string {
  const parts = route.split('/').filter(part => part !== '' && !/^\(.*\)$/.test(part))
  const code = parts.join('.').replace(/[[\]]/g, '') || 'root'
  return CODE_RE.test(code) ? code : 'other'
}
