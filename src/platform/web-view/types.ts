import type { ReactNode, Ref } from 'react'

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
  /** The system has ended the page. Only another view can show it again. */
  onLost(): void
}

export type WebViewHandle = {
  /** Reaches the page only while it is still one of the address's site. */
  post(message: string): void
}

/** As what the pages know the window around them. */
export type HolderOrigin = () => string

export type UnseenPageProps = {
  address: string
  /** Of the requests that matter. */
  path: string
  /** Told of the address of each such request that the page makes. */
  onRequest(address: string): void
}

/** Loads a page of another site that nobody looks at, to learn what it asks for. */
export type UnseenPage = (props: UnseenPageProps) => ReactNode

/** Browsers keep from a page what those of other sites ask for. */
export type TellsRequests = boolean
