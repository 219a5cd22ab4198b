type Layout = { width: number; height: number }

/**
 * How high rows were drawn. Rows can take another width before the app hears that its window has
 * changed. Their new heights wait until then, for the old ones tell what was in sight.
 */
export function createRowHeights() {
  const none = () => ({ width: 0, byKey: new Map<string, number>() })
  let known = none()
  let coming = none()
  return {
    of: (key: string): number | undefined => known.byKey.get(key),
    note(key: string, { width, height }: Layout): void {
      if (height === 0) return
      if (known.byKey.size === 0) known.width = width
      if (width !== known.width && width !== coming.width) coming = { ...none(), width }
      const heights = width === known.width ? known : coming
      heights.byKey.set(key, height)
    },
    /** The window has changed. */
    renew(): void {
      known = coming
      coming = none()
    },
  }
}
