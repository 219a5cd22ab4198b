import { assets } from '@/platform/assets'

export type NoticeParagraph = { key: string; text: string; isHead: boolean }

/** "==== name ====" heads the licence of each thing that the app contains. */
export function noticeParagraphs(text: string): NoticeParagraph[] {
  return (
    text
      .split(/\n{2,}/)
      .map(paragraph => paragraph.trim())
      .filter(Boolean)
      // Licences come broken into lines for wider screens than a phone's.
      .map(paragraph => paragraph.replace(/(.{45,})\n(?=[^\s*-])/g, '$1 '))
      .map((paragraph, i) => {
        const name = /^==== (.+) ====$/.exec(paragraph)?.[1]
        return { key: String(i), text: name ?? paragraph, isHead: name !== undefined }
      })
  )
}

export async function readNotices(): Promise<NoticeParagraph[]> {
  const text = await assets.readText(require('../../../NOTICES.txt'))
  // Before the first licence stands what made the file.
  return noticeParagraphs(text.slice(text.indexOf('==== ')))
}
