import { type StudyCue, studyOf } from '@/analysis/item-study'
import { peekStudy } from '@/analysis/study-memo'
import { getItem } from '@/core/db/accessors/items'
import { getProgress, setProgress } from '@/core/db/accessors/progress'
import type { ItemKey } from '@/core/db/keys'
import { db } from '@/core/db/open'
import type { DbItem } from '@/core/db/schema'
import { logKey, logReason } from '@/core/net/net-error'
import { UNREACHABLE_HINT } from '@/core/net/unreachable-hosts'
import { useSettings } from '@/core/settings/settings'
import { createStore } from '@/core/state/create-store'
import { useNotice } from '@/core/state/notice'
import type { CueTime } from '@/platform/audio/types'
import { network } from '@/platform/network'
import { timers } from '@/platform/timers'
import { bumpCaptionsRev } from '@/transcripts/captions'
import { hasLocalStandard } from '../audio/align-cues'
import { followWithLocal } from '../audio/follow-local'
import { fetchPlayCache, fetchPlayHead } from '../audio/play-cache'
import { fromStandardMs, toStandardMs } from '../audio/standard-time'
import { switchMark, switchPlayFrom, switchTick } from '../audio/switch-trace'
import type { PlayerStatus } from './backend'
import { systemCard } from './card'
import { cueTimes, playAlike } from './cue-table'
import { externalBackend } from './external-backend'
import { isDemoId } from './item-display'
import { errorOf, type Media, mediaOf, openMedia, type PlayError } from './media'
import { nativeAudio, nativeBackend, toStatus } from './native-bridge'
import { NOTHING_PLAYING, useNowPlaying } from './now-playing'
import { inTime, Overtaken, step } from './request'

// Plays one item at a time. Whoever asks last is served: a request that a newer one overtakes ends
// at its next step, and leaves no state and no error behind.

export const PLAY_ERROR_TEXT: Record<PlayError, string> = {
  insecure: '这一集的音频地址不安全，打不开',
  unreachable: UNREACHABLE_HINT,
  load: '这一集放不了，检查一下网络再试',
  gone: '文件不在了',
  format: '这个文件放不了：可能坏了，或者格式不支持',
}

export type PlaybackState = {
  /** What is loaded, is being loaded or could not be; or a demo item, which makes no sound. */
  itemKey: ItemKey | null
  /** On the timeline of the audio that plays. */
  positionMs: number
  durationMs: number | null
  playing: boolean
  /** Silent for a moment before a line is repeated; to its listener the item plays. */
  resting: boolean
  loading: boolean
  /** Why there is no sound. */
  error: PlayError | null
  demo: boolean
  /** Opened at a line to be looked at: until it is heard there, the place saved before holds. */
  peeking: boolean
  cues: readonly StudyCue[]
}

const IDLE: PlaybackState = {
  itemKey: null,
  positionMs: 0,
  durationMs: null,
  playing: false,
  resting: false,
  loading: false,
  error: null,
  demo: false,
  peeking: false,
  cues: [],
}

const silentState = ({ key: itemKey, durationSec }: DbItem): PlaybackState => ({
  ...IDLE,
  itemKey,
  durationMs: durationSec && durationSec * 1000,
})

export const usePlayback = createStore<PlaybackState>('playback', () => IDLE)

/** Whether the listener has it playing, also where nothing is heard for a moment. */
export const isUnderWay = ({ playing, resting, loading }: PlaybackState): boolean =>
  playing || resting || loading

/** What builds on playback installs itself here. */
export const playbackHooks: {
  /** An item is about to be loaded. */
  opening?(): void
  started?(itemKey: ItemKey): void
  /** The item has played to its end by itself. */
  ended?(itemKey: ItemKey): void
  /** Asked at each new line. True when the asked keeps the line of now playing up to date. */
  cueReported?(itemKey: ItemKey, index: number): boolean
  /** Silence is asked for, also when there is some already. */
  pausing?(itemKey: ItemKey): void
} = {}

/** With the time that saving takes, a crash costs the user no more than 10 s. */
export const SAVE_EVERY_MS = 9500
/** After so long without sound the user is told. */
const STALLED_MS = 20_000
/** What takes no longer needs no sign that it is under way. */
const SOON_MS = 60
/** The longest that a start waits for the cues, where they are needed to find the saved place. */
const STUDY_WAIT_MS = 200
/** For so long after a start, cues that come with other times move the place along. */
const RESUME_MS = 20_000
/** Players that are to pause at the end of a line stop up to so late. */
const LATE_PAUSE_MS = 500
/** Smaller steps are not worth a jump. */
const LEAST_MOVE_MS = 1000

export type PlayOptions = {
  /** Where they aren't given, the sound begins while they are being made. */
  cues?: readonly StudyCue[]
  /** The place of the cue to begin with, instead of where the user was last. */
  at?: number
  autoplay?: boolean
}

type Loaded = {
  item: DbItem
  media: Media
  table: readonly CueTime[]
  /** The saved place that playback went on from. */
  resumed: { standardMs: number; localMs: number; until: number } | null
  /** The place of the cue that was to be begun with, while there are no cues. */
  awaited: { at: number; until: number } | null
  /** There while the sound comes from the network; ends what goes on beside it. */
  stream: AbortController | null
}

let request = new AbortController()
type Opening = {
  itemKey: ItemKey
  /** Whether it is to play then, which a pause takes back. */
  plays: boolean
  /** Where the listener has moved to meanwhile. */
  soughtMs: number | null
  done: Promise<void>
}

let loading: Opening | null = null
let loaded: Loaded | null = null
let backend = nativeBackend
/** The line that the player reported last, or -1. */
let cue = -1
let savedMs = 0
let movedAt = 0

export const loadedKey = (): ItemKey | null => loaded?.item.key ?? null

export const playbackStatus = (): Promise<PlayerStatus> => backend.getStatus()

function beginRequest(): AbortSignal {
  // What is being loaded may already be heard.
  if (loading && !loaded) backend.pause()
  request.abort()
  request = new AbortController()
  loading = null
  return request.signal
}

/** Resolves when the item plays or was overtaken; rejects when it can't be played. */
export async function playItem(itemKey: ItemKey, options: PlayOptions = {}): Promise<void> {
  if (loading?.itemKey === itemKey) {
    await loading.done
    if (loadedKey() !== itemKey) return
  }
  try {
    if (isDemoId(itemKey)) await showDemo(itemKey, options)
    else if (loaded?.item.key === itemKey) await playLoaded(loaded, options)
    else await playNew(itemKey, options)
  } catch (error) {
    if (error instanceof Overtaken) return
    throw error
  }
}

async function showDemo(itemKey: ItemKey, { autoplay = true }: PlayOptions) {
  await leave(beginRequest())
  systemCard.hide()
  usePlayback.setState({ ...IDLE, itemKey, playing: autoplay, demo: true })
  useNowPlaying.getState().set({ itemKey, cue: 0, playing: autoplay })
}

async function playLoaded(mine: Loaded, options: PlayOptions) {
  const { key: itemKey } = mine.item
  const { cues, at, autoplay = true } = options
  const signal = beginRequest()
  if (!autoplay) pausePlayback()
  if (cues) takeCues(mine, cues)
  else if (at !== undefined && mine.table.length === 0) {
    takeCues(mine, await step(signal, gatherCues(itemKey, options).toBeginWith()))
  }
  const start = at === undefined ? undefined : mine.table[at]
  if (start) {
    await keepPlace(signal)
    usePlayback.setState({ peeking: !autoplay })
    await step(signal, inTime(backend.seek(start.begin)))
    useNowPlaying.getState().set({ itemKey, cue: at })
  }
  if (autoplay) resumePlayback()
}

async function playNew(itemKey: ItemKey, options: PlayOptions) {
  const item = getItem(db, itemKey)
  const media = mediaOf(item)
  if (!item || !media) throw new Error(`这一集没有音频：${logKey(itemKey)}`)
  const signal = beginRequest()
  const { autoplay: plays = true } = options
  const mine: Opening = { itemKey, plays, soughtMs: null, done: Promise.resolve() }
  loading = mine
  const work = load(item, media, options, signal, mine)
  mine.done = work.catch(() => {})
  try {
    await work
  } finally {
    if (loading === mine) loading = null
  }
}

async function load(
  item: DbItem,
  media: Media,
  options: PlayOptions,
  signal: AbortSignal,
  opening: Opening,
) {
  const { key: itemKey } = item
  const { at } = options
  await leave(signal)
  switchMark('停上一集')
  backend = media.backend
  cue = -1
  playbackHooks.opening?.()

  const gathering = gatherCues(itemKey, options)
  let address: string | null
  let cues: readonly StudyCue[]
  let table: CueTime[]
  let start: Start
  try {
    // The tap has to be heard soon: all the rest happens while the file is being opened.
    const playsAtOnce = opening.plays && at === undefined && !savedPlaceOf(itemKey)
    const opened = openMedia(item, media, signal, playsAtOnce)
    const firstCues = gathering.toBeginWith()
    if (media.kind === 'video') systemCard.hide()
    const showOpening = () => {
      usePlayback.setState({ ...silentState(item), loading: opening.plays })
      if (media.kind !== 'video' && opening.plays) systemCard.prepare(item)
    }
    address = await unlessSoon(opened, showOpening)
    switchMark('载入完')
    cues = await step(signal, firstCues)
    switchMark(cues.length > 0 ? '学习数据' : '学习数据未到、先出声')
    table = cueTimes(cues)
    backend.setCues(table)
    start = startOf(itemKey, cues, table, at)
    if (opening.soughtMs !== null) start = { ms: opening.soughtMs, cue: 0, resumed: null }
    if (start.ms > 0) {
      await step(signal, inTime(backend.seek(start.ms)))
      switchMark('跳回上次')
    }
  } catch (error) {
    if (!(error instanceof Overtaken)) tellFailed(item, media, error)
    throw error
  }

  const stream = address === null ? null : new AbortController()
  const isUnknown = at !== undefined && table.length === 0
  const awaited = isUnknown ? { at, until: Date.now() + RESUME_MS } : null
  const playing = opening.plays
  const peeking = at !== undefined && opening.soughtMs === null && !playing
  loaded = { item, media, table, resumed: start.resumed, awaited, stream }
  savedMs = start.ms
  movedAt = Date.now()
  usePlayback.setState({
    ...silentState(item),
    ...{ positionMs: start.ms, playing, cues, peeking },
  })
  useNowPlaying.getState().set({ itemKey, cue: cue < 0 ? start.cue : cue, playing })
  if (playing) {
    switchPlayFrom(start.ms)
    backend.play()
  }
  if (media.kind !== 'video') systemCard.show(item, cues)
  const handedOver = gathering.handOver().catch(error => {
    console.warn('[Tavolin] 句子表没补上：', logReason(error))
  })
  if (address !== null) followCopy(loaded, address, handedOver)
  playbackHooks.started?.(itemKey)
}

/** Drawing the page anew would hold up the first sound of a file that is there in a moment. */
async function unlessSoon<T>(work: Promise<T>, tellThatItTakesTime: () => void): Promise<T> {
  if (!timers.running()) tellThatItTakesTime()
  const timer = timers.running() && setTimeout(tellThatItTakesTime, SOON_MS)
  try {
    return await work
  } finally {
    if (timer) clearTimeout(timer)
  }
}

/**
 * Making cues is hard work, so the sound goes first. Only a certain line can't be found without
 * them, and where a place was saved on the timeline of other audio, a short wait is better than a
 * jump later on.
 */
function gatherCues(itemKey: ItemKey, { cues, at }: PlayOptions) {
  let known: readonly StudyCue[] = cues ?? peekStudy(itemKey) ?? []
  let making: Promise<void> | undefined
  const make = () => {
    making ??= studyOf(db, itemKey).then(
      found => {
        if (found) known = found
      },
      error => console.warn('[Tavolin] 这一集的句子没准备好：', logReason(error)),
    )
    return making
  }
  return {
    async toBeginWith() {
      if (known.length > 0) return known
      if (at !== undefined) await make()
      else if (hasLocalStandard(itemKey) && savedPlaceOf(itemKey) && timers.running()) {
        await Promise.race([make(), new Promise(resolve => setTimeout(resolve, STUDY_WAIT_MS))])
      }
      return known
    },
    async handOver() {
      await make()
      // Others may have handed over some meanwhile.
      if (known.length > 0) await giveCues(itemKey, known)
    },
  }
}

/** Where the user was last, unless that was the end. */
function savedPlaceOf(itemKey: ItemKey) {
  const saved = getProgress(db, itemKey)
  return saved && saved.doneAt === null && saved.positionMs > 0 ? saved : null
}

type Start = { ms: number; cue: number; resumed: Loaded['resumed'] }

function startOf(
  itemKey: ItemKey,
  cues: readonly StudyCue[],
  table: readonly CueTime[],
  at?: number,
): Start {
  const asked = at === undefined ? undefined : table[at]
  if (at !== undefined && asked) return { ms: asked.begin, cue: at, resumed: null }
  const saved = savedPlaceOf(itemKey)
  if (!saved) return { ms: 0, cue: 0, resumed: null }
  const { positionMs: standardMs, cue } = saved
  const localMs = fromStandardMs(cues, standardMs)
  const resumed = { standardMs, localMs, until: Date.now() + RESUME_MS }
  return { ms: localMs, cue: cue ?? 0, resumed }
}

function tellFailed(item: DbItem, media: Media, reason: unknown) {
  console.warn('[Tavolin] 这一集放不了：', logKey(item.key), logReason(reason))
  systemCard.hide()
  usePlayback.setState({ ...silentState(item), error: errorOf(media) })
  useNowPlaying.getState().set({ itemKey: item.key, cue: 0, playing: false })
}

/** Keeps the place of what is loaded and silences it. */
async function leave(signal: AbortSignal) {
  if (!loaded) return
  await keepPlace(signal)
  silence()
}

async function keepPlace(signal: AbortSignal) {
  const status = await step(
    signal,
    backend.getStatus().catch(() => null),
  )
  if (status) save(status)
}

function silence() {
  if (!loaded) return
  backend.pause()
  loaded.stream?.abort()
  loaded = null
}

export async function stopPlayback(): Promise<void> {
  try {
    await leave(beginRequest())
  } catch {
    return
  }
  showNothing()
}

/** Stops at once without keeping the place, for when the library has become another user's. */
export function dropPlayback(): void {
  beginRequest()
  silence()
  showNothing()
}

function showNothing() {
  nativeAudio.unload()
  systemCard.hide()
  cue = -1
  usePlayback.setState(IDLE)
  useNowPlaying.getState().set(NOTHING_PLAYING)
}

export async function seekTo(positionMs: number): Promise<void> {
  if (loaded) {
    usePlayback.setState({ peeking: false })
    await backend.seek(positionMs)
  } else if (loading) {
    loading.soughtMs = positionMs
    usePlayback.setState({ positionMs })
  }
}

/** Goes on with what is loaded, or tries again what couldn't be. */
export function resumePlayback(): void {
  const { itemKey, demo, error } = usePlayback.getState()
  if (demo) setDemoPlaying(true)
  else if (loaded) {
    usePlayback.setState({ error: null })
    backend.play()
  } else if (itemKey && error) playItem(itemKey).catch(showError)
}

export function pausePlayback(): void {
  if (usePlayback.getState().demo) setDemoPlaying(false)
  else if (loading) {
    loading.plays = false
    backend.pause()
    usePlayback.setState({ loading: false })
  } else if (loaded) {
    playbackHooks.pausing?.(loaded.item.key)
    setResting(false)
    backend.pause()
  }
}

export function setResting(resting: boolean): void {
  if (usePlayback.getState().resting === resting) return
  usePlayback.setState({ resting })
  tellPlaying()
}

function tellPlaying() {
  const { itemKey, playing, resting } = usePlayback.getState()
  const now = useNowPlaying.getState()
  const isPlaying = playing || resting
  if (now.itemKey === itemKey && now.playing !== isPlaying) now.set({ playing: isPlaying })
}

export function togglePlay(): void {
  if (isUnderWay(usePlayback.getState())) pausePlayback()
  else resumePlayback()
}

function setDemoPlaying(playing: boolean) {
  usePlayback.setState({ playing })
  useNowPlaying.getState().set({ playing })
}

/** Plays the current line again. */
export function replayCue(): void {
  if (loaded) backend.replayCue()
}

/** Holds for whatever is played from now on. */
export function setPlaybackRate(factor: number): void {
  externalBackend.setRate(factor)
  nativeBackend.setRate(factor)
}

function showError() {
  const { error } = usePlayback.getState()
  if (error) useNotice.getState().show(PLAY_ERROR_TEXT[error])
}

/** Hands over cues that came or changed after the item was loaded. */
export async function giveCues(itemKey: ItemKey, cues: readonly StudyCue[]): Promise<void> {
  if (loading?.itemKey === itemKey) await loading.done
  if (loaded?.item.key === itemKey) takeCues(loaded, cues)
}

function takeCues(mine: Loaded, cues: readonly StudyCue[]) {
  if (playAlike(cues, usePlayback.getState().cues)) {
    usePlayback.setState({ cues })
    return
  }
  cue = -1
  backend.setCues(cueTimes(cues))
  followCues(mine, cues)
  switchMark('补上句子表')
}

/** The player has these cues now. */
function followCues(mine: Loaded, cues: readonly StudyCue[]) {
  mine.table = cueTimes(cues)
  usePlayback.setState({ cues })
  if (mine.media.kind !== 'video') systemCard.show(mine.item, cues)
  moveResumed(mine, cues)
  beginAtAwaited(mine)
}

/** A video's captions come only once it is shown. */
function beginAtAwaited(mine: Loaded) {
  const { awaited, table } = mine
  const cue = awaited && table[awaited.at]
  if (!cue) return
  mine.awaited = null
  if (Date.now() > awaited.until) return
  backend.seek(cue.begin).catch(error => console.warn('[Tavolin] 没跳到那一句：', logReason(error)))
}

/** Other times can mean that the saved place lies elsewhere in this copy of the audio. */
function moveResumed({ resumed }: Loaded, cues: readonly StudyCue[]) {
  if (!resumed || Date.now() > resumed.until) return
  const localMs = fromStandardMs(cues, resumed.standardMs)
  const moveMs = localMs - resumed.localMs
  resumed.localMs = localMs
  if (Math.abs(moveMs) < LEAST_MOVE_MS) return
  seekTo(Math.max(0, usePlayback.getState().positionMs + moveMs)).catch(error => {
    console.warn('[Tavolin] 对齐后没跳回上次的位置：', logReason(error))
  })
}

function followCopy(mine: Loaded, address: string, firstCues: Promise<void>) {
  const { key, audioType } = mine.item
  const isStreaming = () => loaded === mine && mine.stream !== null
  followWithLocal({
    hasStandard: () => hasLocalStandard(key),
    isAllowed: async () => !useSettings.getState().s.wifiOnly || (await network.onWifi()) !== false,
    async fitEarly() {
      const head = await fetchPlayHead(key, address, audioType)
      // Cues that were begun before are not fitted to it.
      await firstCues
      const cues = head && isStreaming() ? await studyOf(db, key) : null
      if (!cues || !isStreaming()) return
      takeCues(mine, cues)
      bumpCaptionsRev(key)
    },
    fetch: () => fetchPlayCache(key, address, audioType, mine.stream?.signal),
    isStreaming,
    cues: () => usePlayback.getState().cues,
    align: () => studyOf(db, key).catch(() => null),
    switchTo: (file, cues) =>
      nativeAudio.switchTo(file, cueTimes(cues)).then(
        () => true,
        () => false,
      ),
    switched(cues) {
      mine.stream = null
      followCues(mine, cues)
      bumpCaptionsRev(key)
      switchMark('换成手机里的文件')
    },
  }).then(
    outcome => console.info('[Tavolin] 在线播放换本机文件：', outcome),
    error => console.warn('[Tavolin] 没换成手机里的文件：', logReason(error)),
  )
}

function onStatus({ positionMs, durationMs, playing, ended, failed = false }: PlayerStatus) {
  if (!loaded) return
  const { key } = loaded.item
  const before = usePlayback.getState()
  const lengthMs = durationMs ?? before.durationMs
  const isWaiting = playing && before.playing && positionMs === before.positionMs
  if (!isWaiting) movedAt = Date.now()
  const isSilent = failed || Date.now() - movedAt > STALLED_MS
  const isCopy = loaded.media.kind === 'remote' && !loaded.stream
  const error = isSilent ? (isCopy ? 'load' : errorOf(loaded.media)) : null
  // A player that was told to pause may report once more that it plays.
  const hasStarted = playing && !before.playing
  usePlayback.setState({
    ...{ positionMs, durationMs: lengthMs, playing, error },
    peeking: before.peeking && !hasStarted,
    resting: before.resting && !hasStarted && !failed,
  })
  switchTick(positionMs, playing)
  if (error && !before.error) showError()

  tellPlaying()
  const hasStopped = before.playing && !playing
  if (hasStopped || Math.abs(positionMs - savedMs) >= SAVE_EVERY_MS) {
    save({ positionMs, durationMs: lengthMs })
  }
  if (hasStopped && ended) playbackHooks.ended?.(key)
}

/** Who paused at the end of a line comes back to that line, although the next may have begun. */
function placeAt(positionMs: number, { table }: Loaded) {
  const shown = useNowPlaying.getState().cue
  const lateMs = positionMs - (table[shown + 1]?.begin ?? Number.POSITIVE_INFINITY)
  const isJustOver = !usePlayback.getState().playing && lateMs >= 0 && lateMs < LATE_PAUSE_MS
  return isJustOver ? { ms: table[shown]!.begin, cue: shown } : { ms: positionMs, cue }
}

function save({ positionMs, durationMs }: Pick<PlayerStatus, 'positionMs' | 'durationMs'>) {
  if (!loaded || usePlayback.getState().peeking) return
  const { key, durationSec } = loaded.item
  savedMs = positionMs
  const place = placeAt(positionMs, loaded)
  try {
    setProgress(db, key, {
      positionMs: toStandardMs(usePlayback.getState().cues, place.ms),
      cue: place.cue < 0 ? null : place.cue,
      durationSec: durationMs === null ? durationSec : durationMs / 1000,
    })
  } catch (error) {
    console.warn('[Tavolin] 进度没写进库：', logReason(error))
  }
}

function onCue(index: number) {
  cue = index
  const now = useNowPlaying.getState()
  if (!loaded || now.itemKey !== loaded.item.key) return
  if (!playbackHooks.cueReported?.(now.itemKey, index)) now.set({ cue: index })
}

const ofNative =
  <T>(listener: (payload: T) => void) =>
  (payload: T) => {
    if (backend === nativeBackend) listener(payload)
  }

nativeAudio.addListener(
  'onTime',
  ofNative(status => onStatus(toStatus(status))),
)
nativeAudio.addListener(
  'onCueChange',
  ofNative(({ index }) => onCue(index)),
)
nativeAudio.addListener(
  'onRemoteCommand',
  ofNative(({ command, positionMs }) => {
    if (!loaded || command !== 'seek' || positionMs === undefined) return
    usePlayback.setState({ positionMs, peeking: false })
    save({ positionMs, durationMs: usePlayback.getState().durationMs })
  }),
)
externalBackend.subscribe({
  time: status => {
    if (backend === externalBackend) onStatus(status)
  },
  cue: index => {
    if (backend === externalBackend) onCue(index)
  },
})
