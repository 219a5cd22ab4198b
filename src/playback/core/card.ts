import type { StudyCue } from '@/analysis/item-study'
import { getSource } from '@/core/db/accessors/sources'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import type { DbItem, DbSource } from '@/core/db/schema'
import { showNameOf } from '@/core/db/show-name'
import { joinDot } from '@/core/labels'
import { secureUrl } from '@/core/net/get-text'
import { logReason } from '@/core/net/net-error'
import type { FlowSubs } from '@/core/settings/flow-model'
import { createStore } from '@/core/state/create-store'
import type { CardRecord } from '@/platform/audio/types'
import { useMtLines, useMtStatus } from '@/transcripts/mt-stores'
import { nativeAudio } from './native-bridge'

// The system's now-playing card: on the lock screen and among the notifications.

/** A line on the card. Where it has no text, the words that it is drawn with. */
export function cueCardTitle({ text, analysis }: StudyCue): string {
  const line = text.replace(/\s+/g, ' ').trim()
  if (line) return line
  const words = analysis.blocks.map(({ top }) => top.trim()).filter(Boolean)
  return (
    words
      .join(' ')
      .replace(/\s+(?=[、。，．,.!?！？…‥」』）)\]】])/g, '')
      .replace(/(?<=[「『（([【])\s+/g, '')
      .trim() || text
  )
}

export function nowPlayingCard(
  item: Pick<DbItem, 'key' | 'title' | 'summary' | 'imageUrl'>,
  source: Pick<DbSource, 'title' | 'imageUrl'> | null,
  cues: readonly StudyCue[],
): CardRecord {
  const { title } = item
  const show = showNameOf(item, source)
  const artworkUrl = artworkOf(item.imageUrl || source?.imageUrl)
  const origin = joinDot(title, show)
  return {
    title,
    show,
    artworkUrl,
    artist: cues.length > 0 ? origin : show,
    cueTitles: cues.map(cueCardTitle),
  }
}

function artworkOf(address: string | null | undefined): string {
  try {
    return address ? secureUrl(address) : ''
  } catch {
    return ''
  }
}

/** The Chinese line of each cue: its own, else the translated one, else none. */
export const cueSubs = (
  cues: readonly StudyCue[],
  translated?: Readonly<Record<number, string>>,
): string[] => cues.map(({ zh }, i) => zh || translated?.[i] || '')

/** The Chinese lines that the translator has made for an item, unless the user wants none. */
export const translatedLines = (itemKey: ItemKey) =>
  useMtStatus.getState().status?.enabled ? useMtLines.getState().byItem[itemKey]?.zh : undefined

/** How much of a line may be told outside of the app's pages. */
export const useLineShown = createStore<{ part: FlowSubs }>('lineShown', () => ({ part: 'both' }))
const partShown = () => useLineShown.getState().part

let shown: { item: DbItem; cues: readonly StudyCue[] } | null = null
/** The translated lines that the card has, once it has its Chinese lines. */
let sent: { lines: object | undefined } | null = null

function showCard(item: DbItem, cues: readonly StudyCue[], put: (card: CardRecord) => void) {
  shown = { item, cues }
  sent = null
  try {
    const lines = partShown() === 'none' ? [] : cues
    put(nowPlayingCard(item, getSource(db, item.sourceKey), lines))
    sendSubs()
  } catch (error) {
    // An episode with a broken picture address plays without a card.
    console.warn('[Tavolin] 锁屏上的卡片没显示：', logReason(error))
  }
}

function sendSubs() {
  if (!shown || shown.cues.length === 0 || partShown() !== 'both') return
  const lines = translatedLines(shown.item.key)
  if (sent && sent.lines === lines) return
  sent = { lines }
  nativeAudio.setCueSubs(cueSubs(shown.cues, lines))
}

useMtLines.subscribe(sendSubs)
useMtStatus.subscribe(sendSubs)

export const nowPlayingControls = {
  /** Shows the item before its sound is there. */
  prepare: (item: DbItem) => showCard(item, [], nativeAudio.prepareIsland),
  show: (item: DbItem, cues: readonly StudyCue[]) =>
    showCard(item, cues, nativeAudio.setNowPlaying),
  /** What the user is to recall by themselves isn't told on the locked screen either. */
  showLine(part: FlowSubs) {
    if (part === partShown()) return
    useLineShown.setState({ part })
    if (shown) nowPlayingControls.show(shown.item, shown.cues)
  },
  hide() {
    if (shown) nativeAudio.clearNowPlaying()
    shown = null
  },
}
