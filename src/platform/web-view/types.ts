import type { Ref } from 'react'

// Shows a page of another site, which fills the box around it. Its scripts run walled off from the
// app: all that passes between them are messages.

export type WebViewProps = {
  ref?: Ref<WebViewHandle>
  address: string
  /** Read out as the page's name. */
  title: string
  onLoad(): void
  /** Told of what the page posts to the window around it. */
  onMessage(message: unknown): void
}

export type WebViewHandle = {
  /** Reaches the page only while it is still one of the address's site. */
  post(message: string): void
}

/** As what the pages know the window around them. */
export type HolderOrigin = () => string
