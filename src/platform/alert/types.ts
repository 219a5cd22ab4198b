export type AlertButton = {
  text: string
  /**
   * The back button and Escape press the "cancel" button. Without one, they don't close the alert.
   */
  style?: 'cancel' | 'destructive'
  onPress?: () => void
}

export type AlertQuestion = {
  title: string
  message?: string
  /** Android shows up to three. */
  buttons: readonly [AlertButton, AlertButton?, AlertButton?]
}

export type Alert = {
  /** Shows a modal system alert. */
  show(question: AlertQuestion): void
}
