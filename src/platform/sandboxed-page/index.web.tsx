import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react'
import { CHANNEL } from './channel'
import type { SandboxedPageView } from './types'

export const SandboxedPage: SandboxedPageView = ({ ref, html, title, background, onMessage }) => {
  const frame = useRef<HTMLIFrameElement>(null)
  const deliver = useEffectEvent(onMessage)

  useEffect(() => {
    const receive = ({ source, data }: MessageEvent) => {
      const isPage = source !== null && source === frame.current?.contentWindow
      if (isPage && typeof data === 'string') deliver(data)
    }
    window.addEventListener('message', receive)
    return () => window.removeEventListener('message', receive)
  }, [])

  useImperativeHandle(
    ref,
    () => ({
      // A sandboxed page has no origin that could be named here.
      call: (name, message) => frame.current?.contentWindow?.postMessage({ name, message }, '*'),
    }),
    [],
  )

  return (
    <iframe
      ref={frame}
      srcDoc={CHANNEL + html}
      title={title}
      sandbox="allow-scripts"
      style={{ width: '100%', height: '100%', border: 0, background }}
    />
  )
}
