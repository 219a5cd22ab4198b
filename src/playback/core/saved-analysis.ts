import type { StudyCue } from '@/analysis/item-study'

/** What a saved line keeps of its analysis. */
export const analysisOf = ({ text, kanjiLine, analysis }: StudyCue) => ({
  text: kanjiLine ?? text,
  words: [],
  blocks: analysis.blocks,
  weights: analysis.blocks.map(() => 1),
  hits: analysis.hits,
  subtext: analysis.subtext,
  styles: analysis.styles,
  tokens: [],
})
