import { useLayoutEffect } from 'react'
import { Text } from 'react-native'
import { readBundledDictionaryFile } from '@/analysis/tokenizer/dictionary-files'
import * as service from '@/analysis/tokenizer/service'

declare global {
  var tokenizer: typeof service
}

/** The tokenizer without reading corrections, for browser tests and the benchmark. */
export function TokenizerLab() {
  useLayoutEffect(() => {
    service.configureTokenizer({
      readFile: readBundledDictionaryFile,
      fixReadings: tokens => tokens,
    })
    globalThis.tokenizer = { ...service }
  }, [])
  return <Text testID="lab-ready">The tokenizer is at globalThis.tokenizer.</Text>
}
