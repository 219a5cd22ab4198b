import { useImperativeHandle, useRef } from 'react'
import { WebView } from 'react-native-webview'
import type { SandboxedPageView } from './types'

export const SandboxedPage: SandboxedPageView = ({
  ref,
  html,
  title,
  background,
  onMessage,
  onLost,
}) => {
  const view = useRef<WebView>(null)
  useImperativeHandle(
    ref,
    () => ({
      call: (name, message) =>
        view.current?.injectJavaScript(
          `window.${name}&&window.${name}(${JSON.stringify(message)});true;`,
        ),
    }),
    [],
  )
  return (
    <WebView
      ref={view}
      source={{ html }}
      accessibilityLabel={title}
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url }) => url.startsWith('about:')}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
      onRenderProcessGone={onLost}
      scrollEnabled={false}
      overScrollMode="never"
      textInteractionEnabled={false}
      webviewDebuggingEnabled={false}
      style={{ backgroundColor: background }}
    />
  )
}
