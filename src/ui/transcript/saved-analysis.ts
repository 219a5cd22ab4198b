import type { CueAnalysis } from '@/analysis/episode'
import type { StudyCue } from '@/analysis/item-study'
import type { SavedLine } from '@/core/db/saved-records'
import type { LineCue } from '@/ui/transcript/hits'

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

type SavedCue = LineCue & { analysis: Pick<CueAnalysis, 'subtext'> }

/** A saved line as the transcript has it. Other versions of the app may have kept less of it. */
export function cueOfSaved({ text, analysis }: Pick<SavedLine, 'text' | 'analysis'>): SavedCue {
  const kept = analysis as Partial<CueAnalysis & { text: string }>
  const { text: written = text, blocks = [], hits = [], styles = [], subtext = [] } = kept
  return {
    text,
    ...(written !== text && { kanjiLine: written }),
    analysis: { blocks, hits, styles, subtext },
  }
}
