import type { ComponentType, ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { deferred } from '@/core/deferred'
import { ColumnMargin, useColumnSide } from '../column'

type Props = {
  /** Highest position of the sheet's top edge. */
  top: number
  children: ReactNode
}

/** Aligns a sheet with the bottom of its parent, as high as its content. */
export function SheetFrame({ top, children }: Props) {
  const side = useColumnSide()
  return (
    <View style={[styles.frame, { top, left: side, right: side }]}>
      <ColumnMargin value={side}>{children}</ColumnMargin>
    </View>
  )
}

export type DragSheetProps = Props & {
  /** Without it, the sheet can't be closed by dragging. */
  onClose: (() => void) | undefined
}

/** A frame for sheets that can be dragged. Its gesture code is too large for the first page. */
export const dragSheet = deferred<ComponentType<DragSheetProps>>()

const styles = StyleSheet.create({
  frame: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
})
