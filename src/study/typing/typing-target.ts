import type { StudyLang } from '@/core/lang/packs'
import { directTarget, practiceTarget, type TypingBlock, type TypingTarget } from './target'

type BuildTarget = (blocks: readonly TypingBlock[]) => TypingTarget

const loadChinese = async () => (await import('../scripts/chinese')).chineseTarget

/** Loaded on demand, because these scripts need large tables. */
const SCRIPTS: Partial<Record<StudyLang, () => Promise<BuildTarget>>> = {
  'zh-Hans': loadChinese,
  'zh-Hant': loadChinese,
  th: async () => (await import('../scripts/thai')).thaiTarget,
  hi: async () => (await import('../scripts/devanagari')).devanagariTarget,
  ar: async () => (await import('../scripts/arabic')).arabicTarget,
}

const loaded = new Map<StudyLang, BuildTarget>([['ja', practiceTarget]])

export const isTypingLoaded = (lang: StudyLang): boolean => loaded.has(lang) || !SCRIPTS[lang]

/** Loads what is needed to type a language. Until then, its lines are typed letter by letter. */
export async function loadTyping(lang: StudyLang): Promise<void> {
  const load = SCRIPTS[lang]
  if (load && !loaded.has(lang)) loaded.set(lang, await load())
}

/** Returns what to type for a line in a study language. */
export const typingTarget = (lang: StudyLang, blocks: readonly TypingBlock[]): TypingTarget => ({
  ...(loaded.get(lang) ?? directTarget)(blocks),
  lang,
})
