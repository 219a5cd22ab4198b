// Safari allows sound only within a user gesture. What was unlocked in one can also sound later,
// when a file has loaded or a line has ended.

const touches = new Set<() => void>()

/** Runs `touch` once, within the next tap or key press, before the app handles that. */
export const onNextUserGesture = (touch: () => void): void => void touches.add(touch)

function onTap({ isTrusted }: Event) {
  if (!isTrusted) return
  // A callback may add others, which this loop then runs too.
  for (const touch of touches) touch()
  touches.clear()
}
for (const name of ['click', 'keydown']) globalThis.window?.addEventListener(name, onTap, true)
