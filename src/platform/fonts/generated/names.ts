// Made by scripts/make-fonts.mjs.
/** What languages call themselves in scripts that the faces lack. */
export const names: { name: string; file: number }[] = [
  { name: '한국어', file: require('../../../../assets/fonts/slices/Name-kr.woff2') },
  { name: 'العربية', file: require('../../../../assets/fonts/slices/Name-arabic.woff2') },
  { name: 'ไทย', file: require('../../../../assets/fonts/slices/Name-thai.woff2') },
  { name: 'हिन्दी', file: require('../../../../assets/fonts/slices/Name-devanagari.woff2') },
  { name: 'বাংলা', file: require('../../../../assets/fonts/slices/Name-bengali.woff2') },
]
