import { type RefObject, useRef } from 'react'
import type { View } from 'react-native'

/**
 * For the box of a text field that goes on hearing the keyboard, whatever else is tapped. Phones
 * leave the focus in the field by themselves.
 */
export const useKeptFocus = (): RefObject<View | null> => useRef<View>(null)
