import { files } from '@/platform/files/index.web'
import { decodeIn } from './browser-decoder'
import { createRecognition } from './engine'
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
import { SpeechError, type SpeechRecognition } from './types'

/** One model hears all languages. It goes by the names that the phone's models have. */
export const speechRecognition: SpeechRecognition | null = createRecognition({
  supports: () => typeof Worker !== 'undefined' && typeof WebAssembly !== 'undefined',
  isInstalled,
  installedBytes,
  install: (_, signal, { onFraction, onPrepare }) =>
    installModel(signal, onFraction, content => {
      onPrepare()
      return withRecogniser(content, signal, async () => {}).catch(error => {
        signal.throwIfAborted()
        throw new SpeechError('load-failed', String(error))
      })
    }),
  remove: removeModel,
  async hear({ file, language, signal, onFraction }) {
    const model = await openModel()
    const content = await files.readBlob(file)
    const sound = readSound(...decodeIn(content))
    return withRecogniser(model, signal, ({ hear }) =>
      hearFile(sound, samples => hear(samples, language), onFraction),
    )
  },
})
