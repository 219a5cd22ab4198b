import type { CDPSession } from '@playwright/test'

/** Input methods show what is being typed in the field before they settle it. */
export async function compose(keyboard: CDPSession, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    const end = text.length
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
}
