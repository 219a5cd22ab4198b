import { type RefObject, useRef } from 'react'
import type { View } from 'react-native'

/**
 * Keeps the keyboard's focus in a layer over the page, and gives it back to where it came from when
 * the layer goes. Phones do so by themselves.
 */
export const useHeldFocus = (_isHeld: boolean): RefObject<View | null> => useRef<View>(null)

/** The same for what lets the page below be used: the focus may leave it. */
export const useLentFocus = (): RefObject<View | null> => useRef<View>(null)

/** The same for a page: it has the focus again where it was when another page opened over it. */
export const useReturnedFocus = (_isOnShow: boolean): void => {}
