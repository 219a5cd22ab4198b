import type { RuleHit } from '@/analysis/rules/engine/match'
import type { StyleTag } from '@/analysis/rules/engine/styles'
import { SPEECH_CATS, type SpeechCat } from '@/analysis/rules/speech-cats'
import { footnoteOf, type LineCue, orderedHits } from './hits'

/** The explanation of a speech point. */
export type SpeechPoint = {
  /** Footnote mark in the line. */
  n: string
  cat: SpeechCat
  surface: string
  standard: string
  gloss: string
  meaning?: string
  origin?: string
  nuance?: string
  example?: { ja: string; zh: string }
}

type ExplainedHit = Pick<RuleHit, 'cat' | 'text' | 'to' | 'mean' | 'origin' | 'feel' | 'ex'>

export function toSpeechPoint(hit: ExplainedHit, n: string): SpeechPoint {
  const example = /^(\S+)\s*(.*)$/s.exec(hit.ex.trim())
  return {
    n,
    cat: SPEECH_CATS.find(cat => cat === hit.cat) ?? 'casual',
    surface: hit.text,
    standard: hit.to,
    gloss: hit.mean,
    ...(hit.mean && { meaning: hit.mean }),
    ...(hit.origin && { origin: hit.origin }),
    ...(hit.feel && { nuance: hit.feel }),
    ...(example && { example: { ja: example[1]!, zh: example[2]! } }),
  }
}

export const speechPointsOf = (cue: Pick<LineCue, 'analysis'>): SpeechPoint[] =>
  orderedHits(cue).map((hit, no) => toSpeechPoint(hit, footnoteOf(no)))

type LadderCell = { text: string; on: boolean; sub?: string }

/** The style of a line: whom it addresses, and in which tone. */
export type SpeechStyleSummary = {
  tags: { label: string; value: string }[]
  /** Explains the line's styles, one per line. */
  about: string
  politeness?: { groups: { label: string; cells: LadderCell[] }[] }
}

const GROUP_LABELS: Readonly<Record<string, string>> = {
  attitude: '语气',
  persona: '口吻',
  dialect: '方言',
}

type Step = { text: string; tags: readonly string[]; sub?: string; names?: readonly string[] }

const LADDER: readonly { label: string; steps: readonly Step[] }[] = [
  {
    label: '对听话人',
    steps: [
      { text: 'タメ口', sub: '普通体', tags: ['futsu'] },
      { text: '丁寧', sub: '丁寧体', tags: ['teinei'] },
    ],
  },
  {
    label: '敬语',
    steps: [{ text: '敬語', tags: ['sonkei', 'kenjo'], names: ['尊敬', '謙譲'] }],
  },
  { label: '场合', steps: [{ text: '服務', tags: ['sekkyaku'] }] },
]

export function toSpeechStyle(styles: readonly Omit<StyleTag, 'evidence'>[]): SpeechStyleSummary {
  const about = styles.flatMap(({ label, desc }) => (desc ? `${label} · ${desc}` : [])).join('\n')
  const tags = styles
    .filter(({ group }) => group !== 'politeness')
    .map(({ group, groupLabel, label }) => ({
      label: GROUP_LABELS[group] ?? groupLabel,
      value: label,
    }))
  const present = new Set(styles.map(({ tag }) => tag))
  if (tags.length === styles.length) return { tags, about }

  const cellOf = ({ text, sub, tags, names }: Step): LadderCell => {
    const on = tags.some(tag => present.has(tag))
    if (!on) return { text, on }
    const shown = names?.filter((_, i) => present.has(tags[i]!)).join('・')
    return { text: shown ?? text, on, ...(sub && { sub }) }
  }
  const groups = LADDER.map(({ label, steps }) => ({ label, cells: steps.map(cellOf) }))
  return { tags, about, politeness: { groups } }
}
