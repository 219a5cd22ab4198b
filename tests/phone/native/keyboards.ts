import { moduleOf } from './expo'

/** What a keyboard reports to Android: a language, or none if it doesn't reveal it. */
export const layout = (language: string, mode = 'keyboard') => ({ mode, language })

/** The phone's keyboards, which the user changes in Android's settings. */
export function createKeyboards() {
  const keyboards = {
    enabled: [[layout('zh-CN')]],
    /** Tags of the fields for which the app asked for a Japanese keyboard. */
    japaneseFields: [] as number[],
  }
  const Keyboards = moduleOf({
    layouts: async () => keyboards.enabled,
    askForJapanese: async (field: number) => void keyboards.japaneseFields.push(field),
  })
  return { keyboards, modules: { Keyboards } }
}
