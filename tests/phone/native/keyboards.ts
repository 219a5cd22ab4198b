import { moduleOf } from './expo'

/** What a keyboard types, as it tells Android: a language, or none for those that keep it to themselves. */
export const layout = (language: string, mode = 'keyboard') => ({ mode, language })

/** The phone's keyboards. The user changes them in Android's settings. */
export function createKeyboards() {
  const keyboards = {
    enabled: [[layout('zh-CN')]],
    /** The tags of the fields that were to be written in Japanese. */
    japaneseFields: [] as number[],
  }
  const Keyboards = moduleOf({
    layouts: async () => keyboards.enabled,
    askForJapanese: async (field: number) => void keyboards.japaneseFields.push(field),
  })
  return { keyboards, modules: { Keyboards } }
}
