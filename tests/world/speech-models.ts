import { createHash } from 'node:crypto'
import { file, readWorldFile } from './file'
import type { Answer, Corner } from './world'

// The public hub of speech models, with one that hears the same sentence in everything
// (make-speech-model.py).

const MODEL = 'onnx-community/whisper-base_timestamped'
const COMMIT = 'c0ffee'.padEnd(40, '0')

const NAMES = [
  'config.json',
  'generation_config.json',
  'preprocessor_config.json',
  'tokenizer.json',
  'tokenizer_config.json',
  'onnx/encoder_model_quantized.onnx',
  'onnx/decoder_model_merged_quantized.onnx',
]

/** The hub keeps large files apart, and tells more about them. */
function listed(name: string) {
  const content = readWorldFile(`speech-model/${name}`)
  const digest = (kind: string) => createHash(kind).update(content).digest('hex')
  const size = content.length
  const lfs = name.endsWith('.onnx') ? { lfs: { sha256: digest('sha256'), size } } : {}
  return { rfilename: name, size, blobId: digest('sha1'), ...lfs }
}

const listing: Answer = (_, response) => {
  response.writeHead(200, { 'content-type': 'application/json' })
  response.end(JSON.stringify({ id: MODEL, sha: COMMIT, siblings: NAMES.map(listed) }))
}

export const speechModels: Corner = {
  [`huggingface.co/api/models/${MODEL}/revision/main`]: listing,
  ...Object.fromEntries(
    NAMES.map(name => [
      `huggingface.co/${MODEL}/resolve/${COMMIT}/${name}`,
      file(`speech-model/${name}`, 'application/octet-stream'),
    ]),
  ),
}
