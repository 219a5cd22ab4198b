/** The forms of a text that holds a number. Any category but "other" can be missing. */
export type PluralText = Partial<Record<Intl.LDMLPluralRule, string>> & { other: string }

/**
 * The interface texts of one language, by the Simplified Chinese text that the code writes.
 * "{n}", "{n1}" … stand for numbers and "{s}", "{s1}" … for any text, in key and value alike.
 */
export type UiStringTable = Readonly<Record<string, string | PluralText>>
