import './import-meta'
import {
  AutoProcessor,
  env,
  type Processor,
  type Tensor,
  WhisperForConditionalGeneration,
  type WhisperTokenizer,
} from '@huggingface/transformers'
import { zlibSync } from 'fflate'
import type { HeardWindow } from './hear-file'
import type { WorkerAnswer, WorkerQuestion } from './recogniser'

// Recognises speech away from the page, which stays free for its user.

/** The model tells times in steps of 20 ms. */
const STEP_SEC = 0.02
/** As many as the model has room for after its prompt. */
const MOST_TOKENS = 440
/** A model that wants to go on from before this is stuck, and would take hours. */
const LEAST_PROGRESS_SEC = 5

let processor: Processor
let model: WhisperForConditionalGeneration

/** The library takes all its files from the page, and nothing from the network. */
async function load(files: ReadonlyMap<string, Blob>) {
  const place = 'https://model.invalid/'
  Object.assign(env, { remoteHost: place, remotePathTemplate: '{model}' })
  Object.assign(env, { useBrowserCache: false, useWasmCache: false })
  env.fetch = async address => {
    const file = files.get(String(address).slice(`${place}speech/`.length))
    return file ? new Response(file) : new Response(null, { status: 404 })
  }
  const engine: string = require('onnxruntime-web/ort-wasm-simd-threaded.wasm')
  Object.assign(env.backends.onnx.wasm!, { wasmPaths: { wasm: engine }, numThreads: 1 })
  processor = await AutoProcessor.from_pretrained('speech')
  const loaded = await WhisperForConditionalGeneration.from_pretrained('speech', {
    device: 'wasm',
    dtype: 'q8',
  })
  model = loaded as WhisperForConditionalGeneration
}

async function hear(samples: Float32Array, language: string): Promise<HeardWindow> {
  const { input_features } = await processor(samples)
  const soundSec = samples.length / processor.feature_extractor!.config.sampling_rate
  const question = {
    inputs: input_features,
    language,
    task: 'transcribe',
    return_timestamps: true,
    return_token_timestamps: true,
    num_frames: Math.ceil(soundSec / STEP_SEC),
    // Without a number, the library would hear the silence behind the sound as well.
    max_new_tokens: MOST_TOKENS,
  }
  const output = await model.generate(question as Parameters<typeof model.generate>[0])
  const { sequences, token_timestamps } = output as unknown as Record<string, Tensor>
  const tokenizer = processor.tokenizer as WhisperTokenizer
  const tokens: number[] = sequences!.tolist()[0].map(Number)
  const { count, heardSec } = wholeSentences(tokens, tokenizer.timestamp_begin) ?? {
    count: tokens.length,
    heardSec: soundSec,
  }
  const heard = {
    tokens: tokens.slice(0, count),
    token_timestamps: token_timestamps!.tolist()[0].slice(0, count),
  }
  const words = read(tokenizer, heard, 'word')
  const segments = read(tokenizer, heard, true)
  const ratio = compressionRatio(segments.map(({ text }) => text).join(''))
  return {
    words: words.map(({ text, ...times }) => ({ word: text, ...times })),
    segments: segments.map(segment => ({ ...segment, compression_ratio: ratio })),
    heardSec,
  }
}

/**
 * Where the sound breaks off in the middle of a sentence, the model says the time of its beginning
 * twice. It is heard again with what follows; the tokens before it count. Null when all do.
 */
function wholeSentences(tokens: readonly number[], firstTime: number) {
  const isTime = (at: number) => tokens[at]! >= firstTime
  const last = tokens.length - 2
  if (isTime(last) && !isTime(last - 1)) return null
  for (let at = last; at > 0; at--) {
    if (!isTime(at) || !isTime(at - 1)) continue
    const heardSec = (tokens[at]! - firstTime) * STEP_SEC
    return heardSec < LEAST_PROGRESS_SEC ? null : { count: at, heardSec }
  }
  return null
}

type Heard = { tokens: number[]; token_timestamps: number[] }

function read(tokenizer: WhisperTokenizer, heard: Heard, times: true | 'word') {
  const [, { chunks }] = tokenizer._decode_asr([heard] as never, {
    return_timestamps: times,
    time_precision: STEP_SEC,
    force_full_sequences: false,
  }) as unknown as [string, { chunks: { text: string; timestamp: (number | null)[] }[] }]
  return chunks.map(({ text, timestamp: [start, end] }) => ({
    text,
    start: start ?? 0,
    end: end ?? start ?? 0,
  }))
}

/** High for a text that repeats itself, as models do when they have lost the thread. */
function compressionRatio(text: string): number {
  const bytes = new TextEncoder().encode(text)
  return bytes.length / zlibSync(bytes).length
}

async function answer(question: WorkerQuestion): Promise<WorkerAnswer> {
  try {
    if ('samples' in question) return { heard: await hear(question.samples, question.language) }
    await load(question.files)
    return { heard: null }
  } catch (error) {
    return { failure: String(error) }
  }
}

self.onmessage = async ({ data }: MessageEvent<WorkerQuestion>) => {
  self.postMessage(await answer(data))
}
