import { useAccount } from '@/core/gate/account-state'
import { useSettings } from '@/core/settings/settings'
import { ITEM } from '@/core/state/demo-ids'
import { useNowPlaying } from '@/playback/core/now-playing'
import { usePlayerRun } from '@/playback/core/player-run'
import { lineOf } from '@/playback/core/saved-line'
import { useQueue } from '@/player/demo/demo-queue'
import { seedDrill } from '@/player/study/drill'
import { type DrillMode, seedFlow } from '@/player/study/state'
import { patchDemo, sel } from '@/scenes/demo'

export const signIn = () => useAccount.getState().setStatus('signedIn')

const play = (itemKey: string, cue: number, playing = true) =>
  useNowPlaying.getState().set({ itemKey, cue, playing })

const LISTENING = { repeat: true, repeatCount: 3, autoPause: false, speed: 0.9 } as const

export function applyListening(): void {
  signIn()
  play(ITEM.ep128, 86)
  useSettings.getState().set(LISTENING)
  usePlayerRun.setState({ pass: 2, word: null })
}

/** The designed screen shows the line before it is saved. */
function unsave(itemKey: string, index: number): void {
  patchDemo(world => {
    world.savedLines = world.savedLines.filter(
      line => line.source.episodeKey !== itemKey || line.index !== index,
    )
  })
}

export function applyRough(): void {
  signIn()
  play(ITEM.ep57, 142, false)
  useSettings.getState().set({ autoPause: true, repeat: false })
  unsave(ITEM.ep57, 142)
}

export function applyQueue(): void {
  signIn()
  useQueue.getState().set({ at: 1, playing: false, repeat: false })
}

export function applyMasked(): void {
  signIn()
  play(ITEM.ep128, 86)
  unsave(ITEM.ep128, 86)
}

export function applyLocalVideo(): void {
  signIn()
  play(ITEM.shitamachi2, 168)
  unsave(ITEM.shitamachi2, 168)
}

export function applyLookup(): void {
  applyListening()
  patchDemo(world => {
    world.savedWords = world.savedWords.filter(
      word => word.lemma !== '嬉しい' || word.reading !== 'うれしい',
    )
  })
}

export function applyNoTranscript(paused = false): void {
  signIn()
  play(ITEM.ep129, 0)
  useSettings.getState().set({ speed: 0.9 })
  if (paused) pausePrep(ITEM.ep129)
}

/** Sets the item's transcription to paused in the queue. */
export function pausePrep(itemKey: string): void {
  patchDemo(world => {
    const row = world.prep.find(prep => prep.itemKey === itemKey)
    if (row) Object.assign(row, { state: 'queued', paused: true })
  })
}

export function applyFlow(): void {
  applyListening()
  seedFlow(0)
}

/** Shows a line that is partly typed. */
export function applyDrill(mode: DrillMode, keys: string, pending?: string): void {
  signIn()
  play(ITEM.ep128, 86, false)
  useSettings.getState().set(LISTENING)
  const cue = sel.cue(ITEM.ep128, 86)
  if (cue) seedDrill({ item: { key: ITEM.ep128 }, cue }, mode, keys, pending)
}

/** Trims the transcript to the lines that the designed screen shows. */
export function applyTranscript(first: number, last: number): void {
  applyListening()
  patchDemo(world => {
    const study = world.studies.find(({ itemKey }) => itemKey === ITEM.ep128)
    if (study) study.cues = study.cues.filter(({ index }) => index >= first && index <= last)
  })
}

/** Shows a video's transcript with one line saved. */
export function applyVideoTranscript(): void {
  signIn()
  useSettings.getState().set({ repeat: true, repeatCount: 3 })
  const item = sel.item(ITEM.tokyoWeek)
  const cue = sel.cue(ITEM.tokyoWeek, 57)
  if (!item || !cue) return
  const show = sel.source(item.sourceKey)?.title ?? ''
  const line = lineOf(
    { kind: 'video', item, header: { episode: item.title, show } },
    cue,
    'line-tokyo-week-057',
  )
  patchDemo(world => {
    world.savedLines.unshift({
      ...line,
      source: { ...line.source, kind: 'youtube' },
      savedAt: '2025-10-25T08:30:00+09:00',
    })
  })
}
