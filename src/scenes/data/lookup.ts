/** A word's dictionary card in the scenes. */
export type LookupEntry = {
  reading: string
  lemma: string
  pos: string
  /** The first tag says how common the word is. */
  tags: string[]
  /** Chinese meanings, separated by full-width spaces. */
  zh: string
  en: string[]
  /** Other spellings. */
  also: string[]
}

/** A word in the line on the player's main screens. */
export const URESHII: LookupEntry = {
  reading: 'うれしい',
  lemma: '嬉しい',
  pos: '形容词',
  tags: ['常用'],
  zh: '高兴　开心　令人欣喜',
  en: ['happy; glad; pleased', 'joyful; delightful; gratifying'],
  also: ['うれしい'],
}

/** Cards by written form. */
export const LOOKUP: Record<string, LookupEntry> = { [URESHII.lemma]: URESHII }
