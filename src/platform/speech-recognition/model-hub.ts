import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { http } from '@/platform/http'

// Where models come from: the public hub of the recognition library, or a server with the same
// addresses.

const HUB = (process.env.EXPO_PUBLIC_SPEECH_MODELS || 'https://huggingface.co').replace(/\/+$/, '')

/** Hears all languages of the app, and tells the time of each word. */
const MODEL = 'onnx-community/whisper-base_timestamped'
/** A branch, whose latest edition is installed, or the commit of one edition. */
const REVISION = 'main'

/** The files that the library asks for. */
const NAMES = [
  'config.json',
  'generation_config.json',
  'preprocessor_config.json',
  'tokenizer.json',
  'tokenizer_config.json',
  'onnx/encoder_model_quantized.onnx',
  'onnx/decoder_model_merged_quantized.onnx',
]

export type HubFile = {
  name: string
  url: string
  /** Names the content: another edition of a file has another one. */
  blobId: string
  bytes: number
  /** Known of large files only. */
  sha256: string | null
}

/** Pages may read the hub's files. Where a server doesn't let them, the app's relay fetches. */
async function get(url: string, signal: AbortSignal) {
  const answer = await fetch(url, { signal, credentials: 'omit', cache: 'no-store' }).catch(() => {
    signal.throwIfAborted()
    return http.fetch(url, { signal })
  })
  if (!answer.ok) throw new Error(`status ${answer.status} from ${url}`)
  return answer
}

/** The model's files as they are now, all of one edition. */
export async function findModel(signal: AbortSignal): Promise<HubFile[]> {
  const url = `${HUB}/api/models/${MODEL}/revision/${REVISION}?blobs=true`
  const edition: unknown = await (await get(url, signal)).json()
  return NAMES.map(name => readFile(edition, name))
}

type Listed = Partial<{
  rfilename: unknown
  blobId: unknown
  size: unknown
  lfs: { sha256?: unknown } | null
}>

function readFile(edition: unknown, name: string): HubFile {
  const { sha, siblings } = (edition ?? {}) as { sha?: unknown; siblings?: unknown }
  const files: (Listed | null)[] = Array.isArray(siblings) ? siblings : []
  const { blobId, size, lfs } = files.find(file => file?.rfilename === name) ?? {}
  const isListed = typeof blobId === 'string' && /^\w+$/.test(blobId) && typeof size === 'number'
  if (typeof sha !== 'string' || !isListed) throw new Error(`the hub does not list ${name}`)
  return {
    name,
    url: `${HUB}/${MODEL}/resolve/${sha}/${name}`,
    blobId,
    bytes: size,
    sha256: typeof lfs?.sha256 === 'string' ? lfs.sha256 : null,
  }
}

/** Rejects when what came is not what the hub lists. */
export async function fetchFile(
  file: HubFile,
  signal: AbortSignal,
  onReceived: (bytes: number) => void,
): Promise<Blob> {
  const { body } = await get(file.url, signal)
  const hash = sha256.create()
  let received = 0
  const watch = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, controller) {
      hash.update(part)
      received += part.length
      onReceived(received)
      controller.enqueue(part)
    },
  })
  const stream = body as ReadableStream<Uint8Array<ArrayBuffer>>
  const content = await new Response(stream.pipeThrough(watch)).blob()
  const isRight = file.sha256 === null || bytesToHex(hash.digest()) === file.sha256
  if (received !== file.bytes || !isRight) throw new Error(`damaged on the way: ${file.name}`)
  return content
}
