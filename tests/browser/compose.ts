import type { CDPSession } from '@playwright/test'

/** Types as an input method (IME) does: the field shows each text before it is committed. */
export async function compose(keyboard: CDPSession, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    const end = text.length
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
}
