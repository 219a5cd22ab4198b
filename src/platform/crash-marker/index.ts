import { File, Paths } from 'expo-file-system'
import type { CrashMarker } from './types'

const file = new File(Paths.document, 'telemetry-run.txt')

export const crashMarker: CrashMarker = {
  read: () => (file.exists ? file.textSync() : null),
  write: text => file.write(text),
  remove() {
    if (file.exists) file.delete()
  },
}
