import { expect, it } from 'vitest'
import { transcribeHant, transcribeLanguage } from './language'

it.each([
  ['en-US', 'ja', 'en', false],
  [null, 'ko', 'ko', false],
  [' ', 'fr', 'fr', false],
  ['ZH_tw', 'ja', 'zh', true],
  ['zh-Hans', 'ja', 'zh', false],
  ['zh-mo', 'ja', 'zh', true],
  ['zhuang', 'ja', 'zhuang', false],
  ['', 'zh-Hant', 'zh', true],
])('recognises a source in %s for a learner of %s as %s', (feedLang, studyLang, language, hant) => {
  expect(transcribeLanguage(feedLang, studyLang)).toBe(language)
  expect(transcribeHant(feedLang, studyLang)).toBe(hant)
})
