import { type Token, toHiragana } from '../../tokens'

/**
 * Parses the output of MeCab with IPADIC into the tokens of each line. MeCab leaves spaces out.
 * `mecab -d /var/lib/mecab/dic/ipadic-utf8` made spoken-lines.txt in this folder.
 */
export function readMecabOutput(output: string): Token[][] {
  const lines = output.split('EOS\n').slice(0, -1)
  return lines.map(line => line.split('\n').slice(0, -1).map(readToken))
}

function readToken(line: string): Token {
  const [surface = '', features = ''] = line.split('\t')
  const values = features.split(',').map(value => (value === '*' ? undefined : value))
  const [pos = '', detail1, detail2, detail3, , conj, lemma = surface, reading = ''] = values
  return {
    surface,
    reading: toHiragana(reading),
    lemma,
    pos,
    posDetail: [pos, detail1, detail2, detail3].filter(Boolean).join('-'),
    ...(conj && { conj }),
  }
}
