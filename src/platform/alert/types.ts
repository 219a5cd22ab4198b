export type AlertButton = {
  text: string
  /** "cancel" is also what the back button and Escape press; without one the alert stays. */
  style?: 'cancel' | 'destructive'
  onPress?: () => void
}

export type AlertQuestion = {
  title: string
  message?: string
  /** The phone shows no more than three. */
  buttons: readonly [AlertButton, AlertButton?, AlertButton?]
}

export type Alert = {
  /** Stops the app with a question of the system until a button is pressed. */
  show(question: AlertQuestion): void
}
