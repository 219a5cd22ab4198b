// Safari allows sound only within a tap. What a tap has touched may also sound later, when a file
// has come or a line has been heard.

const touches = new Set<() => void>()

/** Runs it once, within the user's next tap or key press, before the app hears of that. */
export const atNextTap = (touch: () => void): void => void touches.add(touch)

function onTap({ isTrusted }: Event) {
  if (!isTrusted) return
  // One may add others, which get their turn as well.
  for (const touch of touches) touch()
  touches.clear()
}
for (const name of ['click', 'keydown']) globalThis.window?.addEventListener(name, onTap, true)
