// The dictionary file: IPADIC's words in flat columns, which are used as they lie in the file.
// scripts/make-tokenizer-dict.ts writes it.

/**
 * The ways in which words are written form a tree with one node for each character. Its nodes are
 * numbered level by level, so that the children of a node lie side by side, sorted by character.
 * The words lie in the order of their nodes; behind them come the stand-ins for unknown words.
 */
export const COLUMNS = {
  /** Node 0 is the root, which has no character. */
  nodeChar: Uint16Array,
  childCount: Uint16Array,
  childMark: Uint32Array,
  wordCount: Uint8Array,
  wordMark: Uint32Array,

  wordGrammar: Uint16Array,
  wordCost: Int16Array,
  wordLemma: Uint16Array,
  /** 0 where the word is read as it is written. */
  readingLength: Uint8Array,
  readingMark: Uint32Array,
  /** Places in `readingChars`. */
  reading: Uint8Array,

  /** What it costs that one grammar follows another: `linkCost[after * grammars.length + before]`. */
  linkCost: Int16Array,
  /** The kind of each UTF-16 unit. */
  charKind: Uint8Array,
} as const

type Columns = { [Name in keyof typeof COLUMNS]: InstanceType<(typeof COLUMNS)[Name]> }

/** How a word behaves in a sentence. */
export type Grammar = { pos: string; posDetail: string; conj?: string }

/** How words that the dictionary lacks are made up of characters of a kind. */
export type CharKind = {
  /** Bits; two kinds that share one may stand in the same unknown word. */
  family: number
  isSpace: boolean
  /** Unknown words are tried even where the dictionary has a word. */
  always: boolean
  /** All neighbours of the family may form one word. */
  groups: boolean
  /** Words of one up to so many characters are tried. */
  maxLength: number
  /** The stand-ins for unknown words that begin with such a character. */
  firstWord: number
  wordCount: number
}

export type DictionaryHead = {
  lengths: Record<keyof Columns, number>
  grammars: Grammar[]
  /** The dictionary form: so many characters less than written, and this ending. */
  lemmas: [cut: number, ending: string][]
  readingChars: string
  charKinds: CharKind[]
  /** The first of the stand-ins. */
  firstUnknown: number
  /** The word that stands for both ends of a text. */
  textEdge: number
}

export type Dictionary = Columns & DictionaryHead

/** The file's parts take up a multiple of so many bytes: the head's length, the head, the columns. */
export const ALIGNMENT = 4

export const aligned = (bytes: number) => Math.ceil(bytes / ALIGNMENT) * ALIGNMENT

/** Throws when the file is damaged or another one. */
export function readDictionary(file: Uint8Array<ArrayBuffer>): Dictionary {
  const headLength = new DataView(file.buffer, file.byteOffset).getUint32(0, true)
  const head: DictionaryHead = JSON.parse(
    new TextDecoder().decode(file.subarray(ALIGNMENT, ALIGNMENT + headLength)),
  )
  let offset = ALIGNMENT + aligned(headLength)
  const columns = Object.entries(COLUMNS).map(([name, Column]) => {
    const length = head.lengths[name as keyof Columns]
    const column = new Column(file.buffer, file.byteOffset + offset, length)
    offset += aligned(column.byteLength)
    return [name, column]
  })
  return { ...head, ...(Object.fromEntries(columns) as Columns) }
}

/** Rows from one mark to the next. */
export const MARK_EVERY = 16

/**
 * Where the items of a row begin, when each row has as many as `counts` says. To keep the file
 * small, only the beginning of every 16th row is stored, as a mark.
 */
export function beginningOf(
  counts: Uint8Array | Uint16Array,
  marks: Uint32Array,
  row: number,
): number {
  const mark = Math.floor(row / MARK_EVERY)
  let beginning = marks[mark]!
  for (let i = mark * MARK_EVERY; i < row; i++) beginning += counts[i]!
  return beginning
}
