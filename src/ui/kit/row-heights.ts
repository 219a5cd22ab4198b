type Layout = { width: number; height: number }

/**
 * Stores the measured heights of rows. After a rotation, rows may report new heights before the app
 * learns that the window has changed. These are kept apart until `renew`, because the old ones are
 * needed to find out which row was at the top.
 */
export function createRowHeights() {
  const none = () => ({ width: 0, byKey: new Map<string, number>() })
  let current = none()
  let next = none()
  return {
    of: (key: string): number | undefined => current.byKey.get(key),
    note(key: string, { width, height }: Layout): void {
      if (height === 0) return
      if (current.byKey.size === 0) current.width = width
      if (width !== current.width && width !== next.width) next = { ...none(), width }
      const heights = width === current.width ? current : next
      heights.byKey.set(key, height)
    },
    /** Switches to the heights measured at the new window size. */
    renew(): void {
      current = next
      next = none()
    },
  }
}
