import type { ComponentType, ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { laterPart } from '@/core/later-part'

type Props = {
  /** The highest it may reach. */
  top: number
  children: ReactNode
}

/** Holds a sheet at the bottom of its parent, as high as its content. */
export const SheetFrame = ({ top, children }: Props) => (
  <View style={[styles.frame, { top }]}>{children}</View>
)

export type DragSheetProps = Props & {
  /** Without it, the sheet stays where it is. */
  onClose: (() => void) | undefined
}

/** A frame whose sheet can be pulled down. The script for it is too heavy for the first page. */
export const dragSheet = laterPart<ComponentType<DragSheetProps>>()

const styles = StyleSheet.create({
  frame: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
})
