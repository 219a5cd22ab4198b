import { hasKana } from '@/analysis/tokens'
import { correctWord, wordsWithOlderReadings } from '@/core/db/accessors/saved'
import type { Db } from '@/core/db/database'
import type { SavedWord } from '@/core/db/saved-records'
import { logReason } from '@/core/net/net-error'
import { sleep } from '@/platform/sleep'
import { rereadSavedWord } from './lookup'
import { READINGS_VERSION, savedWordId } from './saved-word'
import { isPos } from './words'

/** Words in one write. Every write redraws an open list of saved words. */
const BATCH_SIZE = 200

/**
 * Excludes words of the browser extension, which corrects them itself. A word from a private feed
 * is left to the device that knows the episode: from another device it would come back without it.
 */
const canCorrect = ({ from, pos, sentence = '', platform, episodeId }: SavedWord) =>
  from === 'app' && isPos(pos) && hasKana(sentence) && (platform !== 'local' || episodeId !== '')

let running: Promise<void> | null = null

/** Corrects saved words that have another word's reading, by the sentence they are from. */
export function refreshSavedWords(db: Db): Promise<void> {
  running ??= correctAll(db)
    .catch(error => console.warn('[Tavolin] 收藏的单词读音没核对完：', logReason(error)))
    .finally(() => {
      running = null
    })
  return running
}

async function correctAll(db: Db): Promise<void> {
  // The card that the user has asked for comes first.
  await sleep()
  const words = wordsWithOlderReadings(db, READINGS_VERSION).filter(canCorrect)
  for (let start = 0; start < words.length; start += BATCH_SIZE) {
    const corrections: [id: string, changes: Partial<SavedWord>][] = []
    for (const word of words.slice(start, start + BATCH_SIZE)) {
      await sleep()
      const reread = await rereadSavedWord(word, word.sentence!)
      const id = reread ? savedWordId(reread.lemma, reread.reading) : word.id
      corrections.push([word.id, { ...reread, id, readBy: READINGS_VERSION }])
    }
    db.transaction(tx => {
      for (const [id, changes] of corrections) correctWord(tx, id, changes)
    })
  }
}
