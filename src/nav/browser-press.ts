import { Platform, type PressableProps } from 'react-native'

type DomEvent<Native> = Native & { currentTarget: HTMLElement; target: EventTarget }
type Menu = Pick<MouseEvent, 'defaultPrevented' | 'preventDefault' | 'stopPropagation'>

/** What is pressed with the space bar in a browser. Enter presses everything. */
const SPACE_PRESSES = new Set(['switch', 'radio', 'tab', 'menuitem'])

/**
 * The ways to press something that React Native's presses lack in a browser: Enter on links, the
 * space bar on all but buttons, and instead of holding, a right click, the menu key or Shift+F10.
 */
export function browserPress(role?: string, onLongPress?: (() => void) | null): PressableProps {
  if (Platform.OS !== 'web') return {}
  const onKeyDown = (event: DomEvent<KeyboardEvent>) => {
    const { key, target, currentTarget, repeat } = event
    const presses = role === 'link' ? key === 'Enter' : key === ' ' && SPACE_PRESSES.has(role ?? '')
    // What lies inside has its own keys.
    if (!presses || target !== currentTarget) return
    // The page would scroll, or what takes the focus next would be typed into.
    event.preventDefault()
    if (!repeat) currentTarget.click()
  }
  const onContextMenu = (event: Menu) => {
    // A finger that holds it gets the browser's event as well.
    if (event.defaultPrevented || !onLongPress) return
    event.preventDefault()
    event.stopPropagation()
    onLongPress()
  }
  return { onKeyDown, onContextMenu } as PressableProps
}
