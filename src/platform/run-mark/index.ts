import { File, Paths } from 'expo-file-system'
import type { RunMark } from './types'

const file = new File(Paths.document, 'telemetry-run.txt')

export const runMark: RunMark = {
  read: () => (file.exists ? file.textSync() : null),
  write: text => file.write(text),
  remove() {
    if (file.exists) file.delete()
  },
}
