import { type Box, type Frame, textRows } from './frame'

/** The text stands in the middle of the window, whatever side its camera is on. */
export function komorebiTextBox(frame: Frame): Box {
  const { width, insets } = frame
  const left = Math.max(insets.left + 6, insets.right + 6, 0.04 * width)
  return { left, width: Math.max(120, width - 2 * left), ...textRows(frame) }
}
