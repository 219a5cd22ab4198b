import { useImperativeHandle, useRef } from 'react'
import { WebView as PhoneView, type WebViewMessageEvent } from 'react-native-webview'
import { opener } from '@/platform/opener'
import { embedPage } from './embed-page'
import { requestScript } from './request-script'
import type {
  EmbedOrigin,
  HiddenWebViewComponent,
  SupportsHiddenWebView,
  WebViewProps,
} from './types'

/** Origin made of the app's id, by which sites recognise apps that may embed them. */
const ORIGIN = 'https://app.tavolin'

export const embedOrigin: EmbedOrigin = () => ORIGIN

/** Embeds the page in an iframe, so that its messages are the same as in the browser. */
export function WebView({ ref, address, title, onLoad, onMessage, onLost }: WebViewProps) {
  const view = useRef<PhoneView>(null)

  useImperativeHandle(
    ref,
    () => ({
      post: message => view.current?.injectJavaScript(`post(${JSON.stringify(message)}); true`),
    }),
    [],
  )

  const receive = ({ nativeEvent }: WebViewMessageEvent) => {
    const { loaded, message } = JSON.parse(nativeEvent.data)
    if (loaded) onLoad()
    else onMessage(message)
  }
  return (
    <PhoneView
      ref={view}
      source={{ html: embedPage(address), baseUrl: ORIGIN }}
      accessibilityLabel={title}
      onMessage={receive}
      onRenderProcessGone={onLost}
      onOpenWindow={({ nativeEvent }) => void opener.open(nativeEvent.targetUrl)}
      allowsInlineMediaPlayback
      allowsFullscreenVideo
      mediaPlaybackRequiresUserAction={false}
      scrollEnabled={false}
    />
  )
}

export const supportsHiddenWebView: SupportsHiddenWebView = true

/** Without an iframe, because Android runs the app's scripts only in the top page. */
export const HiddenWebView: HiddenWebViewComponent = ({ address, path, onRequest }) => (
  <PhoneView
    source={{ uri: address, headers: { referer: ORIGIN } }}
    injectedJavaScript={requestScript(path)}
    onMessage={({ nativeEvent }) => onRequest(nativeEvent.data)}
    mediaPlaybackRequiresUserAction={false}
    importantForAccessibility="no-hide-descendants"
    pointerEvents="none"
  />
)
