/** The languages that are served by two string tables each. */
export const EXTRA_UI_LANGS = [
  'ja',
  'ko',
  'es',
  'pt',
  'fr',
  'de',
  'it',
  'ru',
  'vi',
  'th',
  'hi',
  'bn',
] as const

export const UI_LANGS = ['zh-Hans', 'zh-Hant', 'en', ...EXTRA_UI_LANGS] as const
export type UiLang = (typeof UI_LANGS)[number]

/** A language whose texts stand in string tables. */
export type TableLang = Exclude<UiLang, 'zh-Hans' | 'zh-Hant'>

/** What the setting can hold; "auto" follows the device. */
export const UI_LANG_PREFS = ['auto', ...UI_LANGS] as const
export type UiLangPref = (typeof UI_LANG_PREFS)[number]

/** The tag by which browsers and plural rules know an interface language. */
export function htmlLang(lang: UiLang): string {
  if (lang === 'zh-Hans') return 'zh-CN'
  return lang === 'pt' ? 'pt-BR' : lang
}
