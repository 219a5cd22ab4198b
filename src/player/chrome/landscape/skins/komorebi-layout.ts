import { type Box, type Frame, textRows } from './frame'

/** Returns the space for text, centred in the window even if a camera cuts into one side. */
export function komorebiTextBox(frame: Frame): Box {
  const { width, insets } = frame
  const left = Math.max(insets.left + 6, insets.right + 6, 0.04 * width)
  return { left, width: Math.max(120, width - 2 * left), ...textRows(frame) }
}
