import { useNotice } from '@/core/state/notice'
import { callSystem } from '@/nav/system-actions'
import { COPIED } from './texts'
import { ABOVE_LISTEN_DOCK } from './views/dock-height'

export function copyText(text: string): void {
  callSystem('copy', { text }).then(
    () => useNotice.getState().show(COPIED, ABOVE_LISTEN_DOCK),
    error => console.warn('[Tavolin] 复制没做成：', error),
  )
}
