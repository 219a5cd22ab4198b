import { createFocusTrap } from 'focus-trap'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { View } from 'react-native'

/** What had the focus before each layer. */
const openers = new WeakMap<Element, Element>()

export const useHeldFocus = (isHeld: boolean) => useFocusIn(isHeld, holdFocus)
export const useLentFocus = () => useFocusIn(true, lendFocus)

/** `take` gives the layer the focus, and returns what ends that. */
function useFocusIn(isTaken: boolean, take: (layer: HTMLElement) => () => void) {
  const ref: RefObject<View | null> = useRef<View>(null)
  // Asked before the layer is there, in which a field may take the focus at once.
  const [opener] = useState(() => document.activeElement)
  useEffect(() => {
    if (!isTaken) return
    const layer = ref.current as unknown as HTMLElement
    if (opener) openers.set(layer, opener)
    const release = take(layer)
    return () => {
      const { activeElement } = document
      const isInside = layer.contains(activeElement)
      release()
      const from = whereFrom(layer)
      // A layer below, or the whole page, may have taken the focus as it was lost.
      if (from && (isInside || activeElement?.contains(from))) from.focus({ preventScroll: true })
    }
  }, [isTaken, opener, take])
  return ref
}

export function useReturnedFocus(isOnShow: boolean): void {
  const left = useRef<Element>(null)
  useLayoutEffect(() => {
    if (!isOnShow) return
    const isFree = document.activeElement === document.body
    if (isFree && left.current instanceof HTMLElement) left.current.focus({ preventScroll: true })
    return () => {
      left.current = document.activeElement
    }
  }, [isOnShow])
}

function focusable(element: HTMLElement): HTMLElement {
  element.tabIndex = -1
  element.style.outline = 'none'
  return element
}

function lendFocus(layer: HTMLElement) {
  if (!layer.contains(document.activeElement)) focusable(layer).focus({ preventScroll: true })
  return () => {}
}

function holdFocus(layer: HTMLElement) {
  // The last thing drawn, for the first is what closes the layer by a tap beside it.
  const content = focusable(layer.lastElementChild as HTMLElement)
  const inLayer = () => {
    const { activeElement } = document
    return layer.contains(activeElement) ? (activeElement as HTMLElement) : content
  }
  const trap = createFocusTrap(layer, {
    initialFocus: inLayer,
    fallbackFocus: content,
    returnFocusOnDeactivate: false,
    delayInitialFocus: false,
    preventScroll: true,
    // The layer itself sees to these.
    escapeDeactivates: false,
    allowOutsideClick: true,
    isKeyForward: event => isTab(event) && !event.shiftKey,
    isKeyBackward: event => isTab(event) && event.shiftKey,
  }).activate()
  return () => void trap.deactivate()
}

/** A browser's own dialog over the layer has the keyboard to itself. */
const isTab = ({ key }: KeyboardEvent) => key === 'Tab' && !document.querySelector('dialog:modal')

/** A layer opened from a menu goes back to what opened the menu, which is gone by then. */
function whereFrom(layer: Element): HTMLElement | undefined {
  let element = openers.get(layer)
  while (element && !element.isConnected) element = openerAround(element)
  return element as HTMLElement | undefined
}

function openerAround(element: Element): Element | undefined {
  for (let node: Element | null = element; node; node = node.parentElement) {
    const opener = openers.get(node)
    if (opener) return opener
  }
}
