import { Alert as SystemAlert } from 'react-native'
import type { Alert } from './types'

export const alert: Alert = {
  show({ title, message, buttons }) {
    const shown = buttons.filter(button => button !== undefined)
    const cancel = shown.find(button => button.style === 'cancel')
    SystemAlert.alert(title, message, shown, {
      cancelable: cancel !== undefined,
      onDismiss: cancel?.onPress,
    })
  },
}
