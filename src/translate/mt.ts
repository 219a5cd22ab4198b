import { db } from '@/core/db/open'
import { canUseNow } from '@/core/gate/gate'
import { nativeLangNow, studyLangNow } from '@/core/lang/current'
import { translationLangFor } from '@/core/lang/packs'
import { http } from '@/platform/http'
import { useMtStatus } from '@/transcripts/mt-stores'
import { createResultCache } from './mt-cache'
import { createVault, markDefaulted, wasDefaulted } from './mt-vault'
import { PROVIDERS } from './providers'
import { createTranslator, type MtPair } from './translator'

/** The app's only translator. */
export const mt = createTranslator({
  vault: createVault(),
  cache: createResultCache(db),
  fetch: http.fetch,
  publishStatus: status => useMtStatus.setState({ status }),
})

/** Prepares translation when the app starts. Only the very first start may switch it on. */
export async function initMt(isWanted: boolean): Promise<void> {
  const { provider } = await mt.getConfig()
  // The settings only offer the free service, so the user couldn't change another choice.
  if (PROVIDERS[provider].needsKey)
    await mt.saveConfig({ provider: 'google', apiKey: null, model: '', baseURL: '' })
  if (!(await wasDefaulted())) {
    if (isWanted) await mt.toggle(true)
    await markDefaulted()
  }
  await mt.publish()
}

/** Returns the language pair to translate. `sourceLang` defaults to the study language. */
export function mtPair(sourceLang = studyLangNow()): MtPair {
  const lang = nativeLangNow()
  return { sourceLang, lang: translationLangFor(sourceLang, lang) ?? lang }
}

export const mtWanted = (sourceLang = studyLangNow()): boolean =>
  canUseNow() && translationLangFor(sourceLang, nativeLangNow()) !== null

/** Translates a Japanese word into English. */
export async function toEnglish(word: string): Promise<string | null> {
  const answer = await mt.translate({ task: 'translate', text: word, sourceLang: 'ja', lang: 'en' })
  return 'text' in answer ? answer.text : null
}
