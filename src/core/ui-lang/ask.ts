import { alert } from '@/platform/alert'
import type { AlertQuestion } from '@/platform/alert/types'
import { t } from './ui-lang'

/** A question of the system, in the interface language. It stops the app until it is answered. */
export function ask({ title, message, buttons }: AlertQuestion): void {
  const [first, second, third] = buttons.map(
    button => button && { ...button, text: t(button.text) },
  )
  alert.show({ title: t(title), message: message && t(message), buttons: [first!, second, third] })
}
