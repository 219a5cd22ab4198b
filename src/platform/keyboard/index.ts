import { requireOptionalNativeModule } from 'expo'
import { Linking } from 'react-native'
import type { SystemKeyboard } from './types'

/** The language is a tag such as "ja-JP" or "ja_JP". Some keyboards name none. */
type Layout = { mode: string; language: string }

type Native = {
  /** Of each keyboard that is switched on. */
  layouts(): Promise<Layout[][]>
  askForJapanese(field: number): Promise<void>
}

// Only native code hears of the keyboards, so the app has a module of its own, in modules/phone.
const native = requireOptionalNativeModule<Native>('Keyboards')

/**
 * Some keyboards keep their languages to themselves. Those may well type Japanese, and a wrong no would
 * keep the user from one that is there.
 */
const mayTypeJapanese = (layouts: readonly Layout[]) =>
  layouts.length === 0 ||
  layouts.some(({ mode, language }) => mode !== 'voice' && /^(ja([-_]|$)|$)/.test(language))

export const systemKeyboard: SystemKeyboard = {
  async hasJapaneseKeyboard() {
    const keyboards = await native?.layouts()
    return keyboards?.some(mayTypeJapanese) ?? true
  },
  preferJapaneseKeyboard(field) {
    // The field may be gone by then.
    native?.askForJapanese(field).catch(() => {})
  },
  openSettings() {
    Linking.sendIntent('android.settings.INPUT_METHOD_SETTINGS').catch(error =>
      console.warn('[Tavolin] 没打开系统的输入法设置：', error),
    )
  },
}
