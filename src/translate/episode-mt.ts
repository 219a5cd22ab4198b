import type { ItemKey } from '@/core/db/keys'
import { aheadIndexes, createAheadQueue } from './ahead'
import type { SharedLine } from './shared-mt'
import type { MtBatchResult, MtPair, MtResult, Translator } from './translator'

const BATCH_SIZE = 40
/** Between a response of the web service and the next request. */
const PAUSE_MS = 400
const RETRY_MS = 4000
/** After this many failed batches in a row, lines are requested one by one. */
const BATCH_TRIES = 3
/** Number of new translations that are uploaded together for other users. */
const SHARE_COUNT = 40
const LOOKUP_WAIT_MS = 1200
/** Share of openings that ignore other users' translations, so that bad ones get replaced. */
const ALONE_RATE = 0.1

export type EpisodeLine = { text: string; begin: number }

/** Other users' translations of an episode, and the upload of new ones. */
export type SharedEpisode = {
  lookUp(texts: readonly string[]): Promise<ReadonlyMap<string, string>>
  share(lines: readonly SharedLine[]): Promise<void>
}

export type EpisodeMtDeps = {
  translator: Pick<Translator, 'getConfig' | 'translate' | 'translateBatch'>
  pair: MtPair
  /** Absent for private episodes. */
  shared?: SharedEpisode
  onLines(translated: ReadonlyMap<number, string>): void
  onFailure(index: number, reason: string): void
  isOffline?(): Promise<boolean>
  sleep?(ms: number): Promise<void>
  random?(): number
}

/** One opening of an episode. Late results of an earlier one are recognised by it. */
type Run = {
  key: ItemKey
  lines: readonly EpisodeLine[]
  isReady: boolean
  /** The free web service gets one request at a time, but takes many lines in each. */
  isWeb: boolean
  isBatching: boolean
  isInBatches: boolean
  chain: Promise<unknown>
  done: Set<number>
  inFlight: Set<number>
  failed: Set<number>
  /** Lines that have been in a batch, whatever the result. */
  batched: Set<number>
  retried: Set<number>
  toShare: SharedLine[]
}

export type EpisodeMt = ReturnType<typeof createEpisodeMt>

/** Translates an episode: first the current line, then the next ones, then all others. */
export function createEpisodeMt({
  translator,
  pair,
  shared,
  onLines,
  onFailure,
  isOffline = async () => false,
  sleep = ms => new Promise(resolve => setTimeout(resolve, ms)),
  random = Math.random,
}: EpisodeMtDeps) {
  let run: Run | null = null
  let current = 0

  const ahead = createAheadQueue(index => {
    if (!run || (run.isBatching && !run.batched.has(index))) return null
    return translateLine(run, index)
  })

  const isOpen = (asked: Run) => asked === run

  function shareRest(ended: Run) {
    if (ended.toShare.length > 0) void shared?.share(ended.toShare)
    ended.toShare = []
  }

  function take(into: Run, found: ReadonlyMap<number, string>) {
    if (found.size === 0) return
    for (const index of found.keys()) {
      into.done.add(index)
      into.failed.delete(index)
    }
    onLines(found)
  }

  function takeOwn(into: Run, found: ReadonlyMap<number, string>) {
    take(into, found)
    if (!shared || !into.isWeb) return
    for (const [index, text] of found) into.toShare.push([into.lines[index]!.text, text])
    if (into.toShare.length >= SHARE_COUNT) shareRest(into)
  }

  function inChain<T extends MtResult | MtBatchResult>(asking: Run, ask: () => Promise<T>) {
    if (!asking.isWeb) return ask()
    const answer = asking.chain.then(() => (isOpen(asking) ? ask() : null))
    asking.chain = answer.then(
      () => (isOpen(asking) ? sleep(PAUSE_MS) : undefined),
      () => {},
    )
    return answer
  }

  /** Returns null if there is nothing to do. */
  function translateLine(asking: Run, index: number, isWanted = false): Promise<void> | null {
    const text = asking.lines[index]?.text.trim()
    const isBusy = asking.done.has(index) || asking.inFlight.has(index)
    if (!text || isBusy || (asking.failed.has(index) && !isWanted)) return null
    asking.inFlight.add(index)
    return askLine(asking, index)
  }

  async function askLine(asking: Run, index: number) {
    const { text } = asking.lines[index]!
    const result = await inChain(asking, () =>
      translator.translate({ task: 'translate', text, ...pair }),
    )
    if (!isOpen(asking)) return
    asking.inFlight.delete(index)
    // Another user's translation that has arrived in the meantime wins.
    if (!result || asking.done.has(index) || 'skipped' in result) return
    if ('text' in result) return takeOwn(asking, new Map([[index, result.text]]))
    asking.failed.add(index)
    ahead.clear()
    onFailure(index, result.error)
    if (index === current && !asking.retried.has(index)) void retry(asking, index)
  }

  async function retry(asking: Run, index: number) {
    asking.retried.add(index)
    await sleep(RETRY_MS)
    if (isOpen(asking) && index === current && asking.failed.has(index))
      void translateLine(asking, index, true)
  }

  /** Returns all lines, starting with the current one. */
  const fromHere = ({ lines }: Run) => lines.map((_, step) => (current + step) % lines.length)

  const nextBatch = (asking: Run): number[] =>
    fromHere(asking)
      .filter(index => {
        const { lines, done, inFlight, batched } = asking
        const isTaken = done.has(index) || inFlight.has(index) || batched.has(index)
        return !isTaken && lines[index]!.text.trim() !== ''
      })
      .slice(0, BATCH_SIZE)

  async function translateBatches(asking: Run) {
    if (asking.isInBatches) return
    asking.isInBatches = true
    let failures = 0
    while (asking.isBatching) {
      const picked = nextBatch(asking)
      if (picked.length === 0) break
      const found = await askBatch(asking, picked)
      if (!isOpen(asking)) return
      if (found) takeOwn(asking, found)
      else for (const index of picked) asking.batched.delete(index)
      // The current line is requested alone, so that the user sees the reason if it fails.
      if (picked.includes(current)) void translateLine(asking, current, true)
      failures = found ? 0 : failures + 1
      if (failures === BATCH_TRIES) asking.isBatching = false
      else if (failures > 0) await sleep(failures * RETRY_MS)
      if (!isOpen(asking)) return
    }
    asking.isInBatches = false
    // Lines that were in a batch and got no translation.
    if (asking.isBatching) ahead.reset(fromHere(asking))
  }

  /** Returns null if the service translated nothing. */
  async function askBatch(asking: Run, picked: readonly number[]) {
    for (const index of picked) {
      asking.batched.add(index)
      asking.inFlight.add(index)
    }
    const texts = picked.map(index => asking.lines[index]!.text)
    const result = await inChain(asking, () => translator.translateBatch({ texts, ...pair }))
    for (const index of picked) asking.inFlight.delete(index)
    if (!result || !('texts' in result)) return null
    const found = new Map<number, string>()
    picked.forEach((index, i) => {
      const text = result.texts[i]
      if (text && !asking.done.has(index)) found.set(index, text)
    })
    return found
  }

  function translateFromHere(asking: Run) {
    if (!asking.lines[current]) return
    void translateLine(asking, current, true)
    ahead.reset(aheadIndexes(asking.lines, current))
    if (asking.isBatching) void translateBatches(asking)
  }

  async function takeShared(asking: Run, { lookUp }: SharedEpisode) {
    const texts = new Set(asking.lines.map(({ text }) => text).filter(text => text.trim() !== ''))
    const known = await lookUp([...texts])
    if (!isOpen(asking)) return
    const found = new Map<number, string>()
    asking.lines.forEach(({ text }, index) => {
      const translation = known.get(text)
      if (translation && !asking.done.has(index)) found.set(index, translation)
    })
    take(asking, found)
  }

  function close() {
    if (run) shareRest(run)
    run = null
    ahead.clear()
  }

  /** Reopening an episode with the same number of lines keeps what is done. */
  async function open(key: ItemKey, lines: readonly EpisodeLine[]): Promise<void> {
    const last = run
    const isSame = last?.key === key && last.lines.length === lines.length
    close()
    if (!isSame) current = 0
    const opened: Run = {
      key,
      lines,
      isReady: false,
      isWeb: false,
      isBatching: false,
      isInBatches: false,
      chain: Promise.resolve(),
      done: isSame ? last.done : new Set(),
      inFlight: new Set(),
      failed: new Set(),
      batched: new Set(),
      retried: new Set(),
      toShare: [],
    }
    run = opened
    const { enabled, provider } = await translator.getConfig()
    if (!isOpen(opened) || !enabled) return
    opened.isWeb = provider === 'google'
    opened.isBatching = opened.isWeb
    const isAlone = random() < ALONE_RATE && !(await isOffline())
    if (shared && !isAlone) {
      await Promise.race([takeShared(opened, shared), sleep(LOOKUP_WAIT_MS)])
    }
    if (!isOpen(opened)) return
    opened.isReady = true
    translateFromHere(opened)
  }

  return {
    open,

    /** Sets the current line. */
    seek(index: number) {
      const isKnown = run?.done.has(index) || run?.inFlight.has(index)
      if (index === current && run?.isReady && isKnown) return
      current = index
      if (run?.isReady) translateFromHere(run)
    },

    /** Retries what failed while the device was offline. */
    resume() {
      if (run && (run.failed.size > 0 || run.isBatching !== run.isWeb))
        void open(run.key, run.lines)
    },

    close,
  }
}
