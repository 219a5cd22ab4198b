import { alert } from '@/platform/alert'
import type { AlertQuestion } from '@/platform/alert/types'
import { t } from './ui-lang'

/** Asks a question in a system dialog, in the interface language. The dialog is modal. */
export function ask({ title, message, buttons }: AlertQuestion): void {
  const [first, second, third] = buttons.map(
    button => button && { ...button, text: t(button.text) },
  )
  alert.show({ title: t(title), message: message && t(message), buttons: [first!, second, third] })
}
