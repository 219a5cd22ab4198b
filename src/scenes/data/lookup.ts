/** A word's card in the designed screens. */
export type LookupEntry = {
  reading: string
  lemma: string
  pos: string
  /** The first says how usual the word is. */
  tags: string[]
  /** Chinese meanings, with a full-width blank between them. */
  zh: string
  en: string[]
  /** Other ways to write it. */
  also: string[]
}

/** A word of the line on the player's main screens. */
export const URESHII: LookupEntry = {
  reading: 'うれしい',
  lemma: '嬉しい',
  pos: '形容词',
  tags: ['常用'],
  zh: '高兴　开心　令人欣喜',
  en: ['happy; glad; pleased', 'joyful; delightful; gratifying'],
  also: ['うれしい'],
}

/** By what is written. */
export const LOOKUP: Record<string, LookupEntry> = { [URESHII.lemma]: URESHII }
