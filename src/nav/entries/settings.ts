import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom } from './shared'

const PREPARING = 'autoPrepare.help autoPrepare wifiOnly storage videoZh.help'
const ALL = `rules.help jpSize kanji zh.help translator.help repeat autoPause collectSound ${PREPARING}`

const ACCOUNT_KEYS = keysFrom(0, 'back sync.help lines.help lines signOut')

export const settingsEntries: ScreenGroup = {
  H11: built(keysFrom(0, `back account ${ALL}`)),
  H11a: built(keysFrom(0, `back ${ALL}`), { login: 18 }),
  H41: built(keysFrom(0, `back ${PREPARING}`)),
  H12: built(ACCOUNT_KEYS),
  H14: built(ACCOUNT_KEYS, keysFrom(9, 'scrim cancel confirm')),
  H16: built(keysFrom(0, 'back deleteAudio.help deleteAudio cap.2 cap.5 cap.10 cap.20')),
}
