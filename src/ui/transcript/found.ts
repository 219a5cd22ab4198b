import type { TextRun } from '@/design/text/ta-layout'

/** A text with every place marked that was found. */
export const markFound = (text: string, wanted: RegExp): TextRun[] =>
  // Split at a group, what was found stands at the odd places.
  text.split(wanted).flatMap((piece, i): TextRun[] => {
    if (!piece) return []
    return [
      i % 2 === 1 ? { kind: 'mark', mark: 'search', text: piece } : { kind: 'text', text: piece },
    ]
  })
