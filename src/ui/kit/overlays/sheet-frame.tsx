import type { ComponentType, ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { laterPart } from '@/core/later-part'
import { SideAround, useColumnSide } from '../column'

type Props = {
  /** The highest it may reach. */
  top: number
  children: ReactNode
}

/** Holds a sheet at the bottom of its parent, as high as its content. */
export function SheetFrame({ top, children }: Props) {
  const side = useColumnSide()
  return (
    <View style={[styles.frame, { top, left: side, right: side }]}>
      <SideAround value={side}>{children}</SideAround>
    </View>
  )
}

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
