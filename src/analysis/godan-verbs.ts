/** The last kana of godan verbs before ない, before ます, in the dictionary form and in commands. */
const LAST_KANA = {
  a: 'わかがさたなばまら',
  i: 'いきぎしちにびみり',
  u: 'うくぐすつぬぶむる',
  e: 'えけげせてねべめれ',
}

type Vowel = keyof typeof LAST_KANA

/**
 * Returns another form of a godan verb: from "i" to "u", 送り is 送る. Returns null if the given form
 * doesn't end in the first vowel.
 */
export function changeLastVowel(form: string, from: Vowel, to: Vowel): string | null {
  const index = LAST_KANA[from].indexOf(form.slice(-1))
  return form === '' || index < 0 ? null : form.slice(0, -1) + LAST_KANA[to][index]
}
