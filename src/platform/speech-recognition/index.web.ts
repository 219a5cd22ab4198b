import { files } from '@/platform/files/index.web'
import { queue } from '@/platform/queue'
import { hearFile } from './hear-file'
import {
  installedBytes,
  installModel,
  isInstalled,
  openModel,
  removeModel,
} from './installed-model'
import { withRecogniser } from './recogniser'
import { readSound } from './sound'
import { type ModelEvent, SpeechError, type SpeechRecognition } from './types'

/** One model hears all languages. Its names are those that the phone's models have. */
const NAMES = ['sensevoice', 'parakeet']

const modelListeners = new Set<(event: ModelEvent) => void>()
const progressListeners = new Set<(event: { id: string; fraction: number }) => void>()

let install: { model: string; controller: AbortController } | null = null
const jobs = new Map<string, AbortController>()

/** Installs and removals come one after the other. */
const inTurn = queue()

const asSpeechError = (error: unknown) =>
  error instanceof SpeechError ? error : new SpeechError('failed', String(error))

async function downloadModel(model: string, signal: AbortSignal) {
  const tell = (event: ModelEvent) => {
    if (signal.aborted) return
    for (const listener of modelListeners) listener(event)
  }
  let percent = -1
  const onFraction = (fraction: number) => {
    if (Math.floor(fraction * 100) === percent) return
    percent = Math.floor(fraction * 100)
    tell({ model, phase: 'download', fraction })
  }
  const tryOut = (content: Map<string, Blob>) => {
    tell({ model, phase: 'prepare' })
    return withRecogniser(content, signal, async () => {}).catch(error => {
      signal.throwIfAborted()
      throw new SpeechError('load-failed', String(error))
    })
  }
  if (!isInstalled()) await installModel(signal, onFraction, tryOut)
  tell({ model, phase: 'ready' })
}

export const speechRecognition: SpeechRecognition | null = {
  modelState(model) {
    if (!NAMES.includes(model)) return { state: 'none', bytes: 0 }
    const isDownloading = install?.model === model
    const state = isInstalled() ? 'ready' : isDownloading ? 'downloading' : 'none'
    return { state, bytes: installedBytes() }
  },
  deviceSupports: () => typeof Worker !== 'undefined' && typeof WebAssembly !== 'undefined',
  async downloadModel(model) {
    if (install) throw new SpeechError('failed', `${install.model} is being installed`)
    const controller = new AbortController()
    const started = { model, controller }
    install = started
    try {
      await inTurn(() => downloadModel(model, controller.signal))
    } catch (error) {
      throw asSpeechError(error)
    } finally {
      if (install === started) install = null
    }
  },
  cancelDownload(model) {
    if (install?.model !== model) return
    install.controller.abort()
    install = null
    inTurn(removeModel).catch(error => console.warn('[Tavolin] 没删掉下了一半的本地模型：', error))
  },
  async deleteModel(model) {
    if (NAMES.includes(model)) await inTurn(removeModel)
  },
  async transcribe(id, _model, file, language) {
    const controller = new AbortController()
    jobs.set(id, controller)
    try {
      const model = await openModel()
      if (!model) throw new SpeechError('no-model')
      const sound = readSound(await files.readBlob(file))
      const [spoken = ''] = language.toLowerCase().split(/[-_]/)
      return await withRecogniser(model, controller.signal, ({ hear }) =>
        hearFile(
          sound,
          samples => hear(samples, spoken),
          fraction => {
            for (const listener of progressListeners) listener({ id, fraction })
          },
        ),
      )
    } catch (error) {
      throw asSpeechError(error)
    } finally {
      jobs.delete(id)
    }
  },
  cancel(id) {
    jobs.get(id)?.abort()
  },
  onModel(listener) {
    modelListeners.add(listener)
    return () => modelListeners.delete(listener)
  },
  onProgress(listener) {
    progressListeners.add(listener)
    return () => progressListeners.delete(listener)
  },
}
