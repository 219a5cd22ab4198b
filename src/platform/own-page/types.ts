import type { ComponentType, Ref } from 'react'

// Shows a page that is part of the app. Its scripts run walled off: it can't lead elsewhere, and all
// that passes are messages. It sends texts with `ReactNativeWebView.postMessage`.

export type OwnPageProps = {
  ref?: Ref<OwnPageHandle>
  html: string
  /** Read out as the page's name. */
  title: string
  /** Behind the page until it is drawn. */
  background: string
  onMessage(text: string): void
  /** The system has ended the page. Only a new one can take its place. */
  onLost(): void
}

export type OwnPageHandle = {
  /** Calls a global function of the page, if it has one of that name. */
  call(name: string, message: object): void
}

export type OwnPageView = ComponentType<OwnPageProps>
