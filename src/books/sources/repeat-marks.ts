// In old print a long く repeats what stands before it. Libraries write it with two signs, and a
// third for a repetition that is voiced: "いろ／＼", "とき／″＼". No dictionary knows such words.

/** What they repeat is seldom longer. It can have a reading, as `withReading` writes it. */
const REPEATED =
  /(\uFFF9[^\uFFFB]*\uFFFB[ぁ-ゖ]?|ところ|ひとり|か[えへ]す|[ぁ-ゖァ-ヺー]{2}|\p{Script=Han}[\p{Script=Han}ぁ-ゖ]?)／(″?)＼/gu

export const withRepeats = (text: string): string =>
  text.replace(REPEATED, (_, word: string, voiced: string) => word + (voiced ? voice(word) : word))

/** "ときどき". A kanji is voiced in its reading only. */
const voice = (word: string) =>
  word.replace(/^(\uFFF9[^\uFFFA]*\uFFFA)?(.)/u, (whole, written = '', first: string) => {
    const voiced = `${first}\u3099`.normalize('NFC')
    return voiced.length === 1 ? written + voiced : whole
  })
