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

/** The app's one translator. */
export const mt = createTranslator({
  vault: createVault(),
  cache: createResultCache(db),
  fetch: http.fetch,
  publishStatus: status => useMtStatus.setState({ status }),
})

/**
 * Gets translation ready when the app starts. The first start decides whether it is on; no later
 * one switches it on again.
 */
export async function initMt(isWanted: boolean): Promise<void> {
  const { provider } = await mt.getConfig()
  // The settings offer only the free service, so nobody could change such a choice any more.
  if (PROVIDERS[provider].needsKey)
    await mt.saveConfig({ provider: 'google', apiKey: null, model: '', baseURL: '' })
  if (!(await wasDefaulted())) {
    if (isWanted) await mt.toggle(true)
    await markDefaulted()
  }
  await mt.publish()
}

/** What is translated into what, for texts that don't say their own language. */
export function mtPair(sourceLang = studyLangNow()): MtPair {
  const lang = nativeLangNow()
  return { sourceLang, lang: translationLangFor(sourceLang, lang) ?? lang }
}

export const mtWanted = (sourceLang = studyLangNow()): boolean =>
  canUseNow() && translationLangFor(sourceLang, nativeLangNow()) !== null

/** The English of a Japanese word. */
export async function toEnglish(word: string): Promise<string | null> {
  const answer = await mt.translate({ task: 'translate', text: word, sourceLang: 'ja', lang: 'en' })
  return 'text' in answer ? answer.text : null
}
