import { isSaidIn } from './ways'

// Senses such as 激动（気が立つ） and （釘を刺す：事先叮嘱）, which hold for an idiom alone.

/** Whether the sense names something Japanese for which it holds. */
export const isOfIdiom = (sense: string): boolean => /[ぁ-んァ-ヶ]/.test(sense)

const IDIOM =
  /（(?!こと|よう|もの)[^（）：]*(?:[一-龥々ァ-ヶ][^（）：]?[をがにの]|[ぁ-ん]{2}を)[^（）：]*[うくぐすつぬぶむるい]/

/** The idiom whose words also mean something each: 気が立つ. かもしれない and ことにする are none. */
export const idiomIn = (sense: string): string | undefined => IDIOM.exec(sense)?.[0]

/** Whether the translation has what （釘を刺す：事先叮嘱） says, in whatever order. */
export const isIdiomSaidIn = (translation: string, sense: string): boolean =>
  isSaidIn(translation, sense) ||
  sense
    .replace(/（[^：（）]*(?:：|）)/g, '、')
    .split(/[、，；…（）]/)
    .some(way => way.length > 1 && [...way].every(sign => translation.includes(sign)))
