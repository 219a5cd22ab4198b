import { split } from 'sentence-splitter'

/** The sentences of a plain text. None goes on over a line break. */
export const toSentences = (text: string): string[] =>
  text
    .split('\n')
    .flatMap(line => split(line))
    .filter(node => node.type === 'Sentence')
    .map(sentence => sentence.raw.trim())
    .filter(Boolean)
