import type { HeardWindow } from './hear-file'

export type WorkerQuestion =
  { files: ReadonlyMap<string, Blob> } | { samples: Float32Array; language: string }

export type WorkerAnswer = { heard: HeardWindow | null } | { failure: string }

export type Recogniser = {
  hear(samples: Float32Array, language: string): Promise<HeardWindow>
}

/**
 * Loads a model, given its files by name, in a worker that lasts as long as `work`. The signal ends
 * both at once, in the middle of whatever they do.
 */
export async function withRecogniser<T>(
  files: ReadonlyMap<string, Blob>,
  signal: AbortSignal,
  work: (recogniser: Recogniser) => Promise<T>,
): Promise<T> {
  signal.throwIfAborted()
  const worker = new Worker(new URL('./worker', window.location.href))
  const stopped = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason))
  })
  const ask = (question: WorkerQuestion, transfer: Transferable[] = []) =>
    new Promise<HeardWindow | null>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) =>
        'failure' in data ? reject(new Error(data.failure)) : resolve(data.heard)
      worker.onerror = event => reject(new Error(event.message || 'the worker did not start'))
      worker.postMessage(question, transfer)
    })
  const run = async () => {
    await ask({ files })
    return work({
      hear: async (samples, language) =>
        (await ask({ samples, language }, [samples.buffer as ArrayBuffer]))!,
    })
  }
  try {
    return await Promise.race([run(), stopped])
  } finally {
    worker.terminate()
  }
}
