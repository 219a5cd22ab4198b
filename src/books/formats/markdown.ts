import { HEADING_MARK } from '../sources/chapters'

/** Strips Markdown syntax and marks headings. */
export const markdownToText = (markdown: string): string =>
  markdown
    .replaceAll('\r', '')
    .replace(/^```[\s\S]*?\n```/gm, '')
    // The length limits in these patterns prevent catastrophic backtracking on stray characters.
    .replace(/^#{1,4}[ \t]+(.{1,300}?)[ \t#]*$/gm, `\n\n${HEADING_MARK}$1\n\n`)
    .replace(/!\[[^[\]\n]*\]\([^()\n]*\)/g, '')
    .replace(/\[([^[\]\n]*)\]\([^()\n]*\)/g, '$1')
    .replace(/^[ \t]{0,3}(?:[-*+]|\d+\.)[ \t]+/gm, '')
    .replace(/^[ \t]{0,3}>[ \t]?/gm, '')
    .replace(/(\*\*|__|[*_`])(?=\S)(.{0,500}?\S)\1/g, '$2')
