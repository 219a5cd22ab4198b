import { requireOptionalNativeModule } from 'expo'
import { isAway } from '../app-state'
import { allowSleep, stayAwake } from '../awake'
import type { WorkNotification } from './types'

type Native = {
  /** Returns whether the notification is shown. */
  show(kind: string, title: string, text: string, mayBegin: boolean): boolean
  end(): void
}

const native = requireOptionalNativeModule<Native>('WorkNotification')

export const workNotification: WorkNotification | null = native && {
  show({ kind, title, text }) {
    if (native.show(kind, title, text, !isAway())) stayAwake('work')
  },
  end() {
    native.end()
    allowSleep('work')
  },
}
