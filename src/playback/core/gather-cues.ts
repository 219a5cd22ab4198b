import { type ItemStudy, plainStudyOf, type StudyCue, studyOf } from '@/analysis/item-study'
import { peekStudy } from '@/analysis/study-memo'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import { logReason } from '@/core/net/net-error'
import { sleep } from '@/platform/sleep'
import { bumpCaptionsRev } from '@/transcripts/captions'
import { hasLocalStandard } from '../audio/align-cues'
import { savedPlaceOf } from './place'

/** The longest that a start waits for the cues, where they are needed to find the saved place. */
const STUDY_WAIT_MS = 200

export type GatheredCues = {
  /** Those that the sound has to wait for, or that are there anyway. */
  toBeginWith(): Promise<readonly StudyCue[]>
  all(): Promise<readonly StudyCue[]>
  /** There may be more than could be had. */
  hasFailed(): boolean
}

/**
 * Making cues is hard work, so the sound goes first. Only a certain line can't be found without
 * them, and where a place was saved on the timeline of other audio, a short wait is better than a
 * jump later on.
 */
export function gatherCues(
  itemKey: ItemKey,
  { cues, at }: { cues?: readonly StudyCue[]; at?: number },
): GatheredCues {
  let known: readonly StudyCue[] = cues ?? peekStudy(itemKey) ?? []
  let hasFailed = false
  const take = async (lines: Promise<ItemStudy>) => {
    try {
      const found = await lines
      hasFailed = false
      if (!found) return
      // The audio that is to play may speak them at other times than what played before.
      if (known.some(({ begin }, i) => begin !== found[i]?.begin)) bumpCaptionsRev(itemKey)
      known = found
    } catch (error) {
      hasFailed = true
      console.warn('[Tavolin] 这一集的句子没准备好：', logReason(error))
    }
  }
  return {
    async toBeginWith() {
      if (known.length > 0) return known
      // A place takes no more than their times, which are there long before they are analysed.
      const takePlain = () => take(plainStudyOf(db, itemKey))
      if (at !== undefined) await takePlain()
      else if (hasLocalStandard(itemKey) && savedPlaceOf(itemKey)) {
        await Promise.race([takePlain(), sleep(STUDY_WAIT_MS)])
      }
      return known
    },
    async all() {
      await take(studyOf(db, itemKey))
      return known
    },
    hasFailed: () => hasFailed,
  }
}
