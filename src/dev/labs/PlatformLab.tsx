import { Text } from 'react-native'
import { alert } from '@/platform/alert'
import { assets } from '@/platform/assets'
import { audio } from '@/platform/audio'
import { authSession } from '@/platform/auth-session'
import { backPress } from '@/platform/back-press'
import { backgroundTasks } from '@/platform/background-task'
import { clipboard } from '@/platform/clipboard'
import { databases } from '@/platform/database'
import { documents } from '@/platform/documents'
import { files } from '@/platform/files'
import { fonts } from '@/platform/fonts'
import { haptics } from '@/platform/haptics'
import { http } from '@/platform/http'
import { network } from '@/platform/network'
import { notifications } from '@/platform/notifications'
import { opener } from '@/platform/opener'
import { pictures } from '@/platform/pictures'
import { secureStore } from '@/platform/secure-store'
import { sounds } from '@/platform/sounds'
import { speech } from '@/platform/speech'
import { speechRecognition } from '@/platform/speech-recognition'

/** Exposes the platform layer to browser tests, through `page.evaluate`. */
const platform = {
  alert,
  assets,
  audio,
  authSession,
  backgroundTasks,
  backPress,
  clipboard,
  databases,
  documents,
  files,
  fonts,
  haptics,
  http,
  network,
  notifications,
  opener,
  pictures,
  secureStore,
  sounds,
  speech,
  speechRecognition,
}

export type PlatformLabApi = typeof platform

declare global {
  var lab: PlatformLabApi
}

globalThis.lab = platform

export function PlatformLab() {
  return <Text testID="lab-ready">The platform layer is at globalThis.lab.</Text>
}
