import { getItem } from '@/core/db/accessors/items'
import { getPrep, type PrepFields, savePrep, unfinishedPrep } from '@/core/db/accessors/prep-tasks'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'
import type { DbPrepTask } from '@/core/db/schema'
import { logKey, logReason } from '@/core/net/net-error'
import { statError, statFeature } from '@/core/telemetry-facade'
import { queue } from '@/platform/queue'
import { isFailCode } from './fail-text'
import { type Engine, findTranscript } from './find-transcript'
import { setTranscribeJob, transcriptShown } from './job-registry'
import { followProgress, type Progress } from './progress'
import { TranscribeError } from './recognition'

type Origin = DbPrepTask['origin']

export type RunnerDeps = {
  db: Db
  engine: Engine
  /** This device has recognised an item's speech. */
  onRecognised(elapsedSec: number): void
}

/** A transcription that the app's end broke off is taken up so often. */
const MAX_RESUMES = 3

type Job = {
  itemKey: ItemKey
  origin: Origin
  stop: AbortController
  /** Missing until its turn comes. */
  progress?: Progress
  /** Resolves when it is over, however it ended: its row tells. */
  over: Promise<void>
  end(): void
}

function newJob(itemKey: ItemKey, origin: Origin): Job {
  let end = () => {}
  const over = new Promise<void>(resolve => {
    end = resolve
  })
  return { itemKey, origin, stop: new AbortController(), over, end }
}

/** Gets items their transcripts, one after another, and remembers how far each has come. */
export function createRunner({ db, engine, onRecognised }: RunnerDeps) {
  const inTurn = queue()
  /** Those that weren't stopped. */
  const jobs = new Map<ItemKey, Job>()
  let waiting: Job[] = []
  let running: Job | null = null

  /** `isNext` lets it go before all others that wait. */
  function add(itemKey: ItemKey, origin: Origin, isNext = false): Promise<void> {
    const known = jobs.get(itemKey)
    if (known) return known.over
    const queued: PrepFields = { step: 'transcribe', state: 'queued', progress: 0, errorCode: null }
    savePrep(db, itemKey, { ...queued, origin })
    const job = newJob(itemKey, origin)
    jobs.set(itemKey, job)
    setTranscribeJob(itemKey, { running: false, pct: 0, etaSec: null })
    waiting = isNext ? [job, ...waiting] : [...waiting, job]
    void inTurn(takeTurn)
    return job.over
  }

  async function takeTurn(): Promise<void> {
    const job = waiting.shift()
    if (!job) return
    running = job
    await run(job)
    running = null
    job.end()
  }

  async function run(job: Job): Promise<void> {
    const { itemKey, origin, stop } = job
    const { signal } = stop
    const startedAt = Date.now()
    const note = (fields: PrepFields) => noteOf(itemKey, fields)
    const item = getItem(db, itemKey)
    const progress = followProgress(itemKey, {
      durationSec: item?.durationSec ?? null,
      isEstimated: engine.name !== 'device',
      save: percent => note({ progress: percent }),
    })
    job.progress = progress
    try {
      if (!item) throw new TranscribeError('no-audio')
      savePrep(db, itemKey, { state: 'running' })
      const made = await findTranscript({ db, item, engine, signal, progress, note })
      if (signal.aborted) return
      const { beganAt } = progress.last()
      const elapsedSec = beganAt && (Date.now() - beganAt) / 1000
      savePrep(db, itemKey, { ...made, elapsedSec, step: 'done', state: 'done', progress: 100 })
      leave(job)
      statFeature(`transcribe.${origin}.done`, undefined, Date.now() - startedAt)
      if (beganAt && engine.name === 'device') void tellTime(itemKey, beganAt)
    } catch (error) {
      // Whoever stopped it has written that down already.
      if (signal.aborted) return
      noteFailure(job, error)
      leave(job)
    }
  }

  /** What can't be written down is no reason to give up. */
  function noteOf(itemKey: ItemKey, fields: PrepFields) {
    try {
      savePrep(db, itemKey, fields)
    } catch (error) {
      console.warn('[Tavolin] 转写进度没记进库：', logKey(itemKey), logReason(error))
    }
  }

  function noteFailure({ itemKey, progress }: Job, error: unknown) {
    const code = error instanceof TranscribeError ? error.code : 'other'
    if (!isFailCode(code)) {
      console.warn('[Tavolin] 转写没做成：', logKey(itemKey), logReason(error))
    }
    statError('transcribe_failed', isFailCode(code) ? code : 'other')
    const phase = progress?.last().phase
    noteOf(itemKey, {
      state: 'failed',
      errorCode: phase ? `${code}@${phase}` : code,
      attempts: attemptsOf(itemKey) + 1,
    })
  }

  const attemptsOf = (itemKey: ItemKey) => getPrep(db, itemKey)?.attempts ?? 0

  /** Users who wait for the lines count the time until they can read them. */
  async function tellTime(itemKey: ItemKey, beganAt: number) {
    const isShown = await transcriptShown(itemKey)
    const row = getPrep(db, itemKey)
    if (row?.state !== 'done' || row.elapsedSec === null) return
    if (!isShown) return onRecognised(row.elapsedSec)
    const elapsedSec = (Date.now() - beganAt) / 1000
    // With a new time the transcript itself would count as new.
    savePrep(db, itemKey, { elapsedSec }, row.updatedAt)
    onRecognised(elapsedSec)
  }

  function leave({ itemKey, progress }: Job) {
    progress?.end()
    jobs.delete(itemKey)
    setTranscribeJob(itemKey, null)
  }

  function cancel(job: Job) {
    job.stop.abort()
    leave(job)
    waiting = waiting.filter(other => other !== job)
    if (job !== running) job.end()
  }

  function stop(itemKey: ItemKey): void {
    const job = jobs.get(itemKey)
    if (job) cancel(job)
    const state = getPrep(db, itemKey)?.state
    if (state !== 'queued' && state !== 'running') return
    savePrep(db, itemKey, {
      state: 'failed',
      errorCode: 'stopped',
      ...(job && {
        attempts: attemptsOf(itemKey) + 1,
        progress: job.progress?.last().pct ?? 0,
      }),
    })
  }

  function stopAll(): void {
    for (const job of jobs.values()) cancel(job)
  }

  /** Takes up what was under way when the app ended, where a server has kept it. */
  function resumeAll(): void {
    for (const { itemKey, kind, step, state, attempts, ...row } of unfinishedPrep(db)) {
      if (kind !== 'episode' || step !== 'transcribe' || jobs.has(itemKey)) continue
      const broken = attempts + Number(state === 'running')
      if (engine.name === 'device' || row.engine !== engine.name) {
        savePrep(db, itemKey, { state: 'failed', errorCode: 'stopped' })
      } else if (broken > MAX_RESUMES) {
        savePrep(db, itemKey, { state: 'failed', errorCode: 'interrupted', attempts: broken })
      } else {
        savePrep(db, itemKey, { attempts: broken })
        void add(itemKey, 'resume')
      }
    }
  }

  return {
    /** Does nothing for an item that has its transcript. */
    async start(itemKey: ItemKey, origin: Origin): Promise<void> {
      if (getPrep(db, itemKey)?.state !== 'done') await add(itemKey, origin)
    },
    /** Also for an item whose transcript got lost. */
    redo: (itemKey: ItemKey, origin: Origin): Promise<void> => add(itemKey, origin),
    stop,
    /** Leaves the rows as they are. */
    stopAll,
    /** Puts the item before all others, and stops the one that runs. */
    prioritize(itemKey: ItemKey): void {
      const job = jobs.get(itemKey)
      if (job && waiting.includes(job)) waiting = [job, ...waiting.filter(other => other !== job)]
      else if (!job) void add(itemKey, 'user', true)
      const before = running?.itemKey
      if (before && before !== itemKey && jobs.get(before) === running) stop(before)
    },
    resumeAll,

    /** The tables have come to hold another user's items. */
    changeOwner(): void {
      stopAll()
      resumeAll()
    },
  }
}
