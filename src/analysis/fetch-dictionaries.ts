import { isJapanese, type StudyLang } from '@/core/lang/packs'
import { assets } from '@/platform/assets'

// In the order in which a line needs them: its words, their English, their meanings.
const JAPANESE = [
  () => require('../../assets/dict/ipadic.dat'),
  () => require('../../assets/dict/kata-en.dat'),
  () => require('../../assets/dict/jmdict-forms.dat'),
  () => require('../../assets/dict/jmdict-lite.dat'),
  () => require('../../assets/dict/zh-gloss.dat'),
]

/** Has the dictionaries of a study language at hand before its first line is opened. */
export async function fetchDictionaries(lang: StudyLang): Promise<void> {
  if (!isJapanese(lang)) return
  for (const dictionary of JAPANESE) await assets.fetchAhead(dictionary())
}
