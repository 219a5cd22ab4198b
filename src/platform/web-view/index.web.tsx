import { type CSSProperties, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react'
import type {
  EmbedOrigin,
  HiddenWebViewComponent,
  SupportsHiddenWebView,
  WebViewProps,
} from './types'

/**
 * The page keeps its own origin, which is never the app's, and can't navigate the app elsewhere.
 */
const SANDBOX =
  'allow-scripts allow-same-origin allow-presentation allow-popups allow-popups-to-escape-sandbox'

const FILL: CSSProperties = { width: '100%', height: '100%', border: 0 }

export const embedOrigin: EmbedOrigin = () => location.origin

export function WebView({ ref, address, title, onLoad, onMessage }: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const { origin } = new URL(address)
  const deliver = useEffectEvent(onMessage)

  useEffect(() => {
    const receive = ({ source, origin: from, data }: MessageEvent) => {
      if (source !== null && source === frame.current?.contentWindow && from === origin)
        deliver(data)
    }
    window.addEventListener('message', receive)
    return () => window.removeEventListener('message', receive)
  }, [origin])

  useImperativeHandle(
    ref,
    () => ({ post: message => frame.current?.contentWindow?.postMessage(message, origin) }),
    [origin],
  )

  return (
    <iframe
      ref={frame}
      src={address}
      title={title}
      onLoad={onLoad}
      sandbox={SANDBOX}
      allow="autoplay; encrypted-media; fullscreen; picture-in-picture"
      referrerPolicy="strict-origin-when-cross-origin"
      style={FILL}
    />
  )
}

export const supportsHiddenWebView: SupportsHiddenWebView = false

export const HiddenWebView: HiddenWebViewComponent = () => null
