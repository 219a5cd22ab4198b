import { isConjugating, type Token } from '../../tokens'
import { isBlank } from './layout'

/** Whether a line breaks off inside a sentence, which continues on the next line. */
export function endsOpen(tokens: readonly Token[], text: string): boolean {
  const unquoted = text.replace(/[」』）)”〉》】\s]+$/, '')
  if (/[。！？!?…‥]$/.test(unquoted)) return false
  if (/[、,，]$/.test(unquoted)) return true
  const last = tokens.findLast(token => !isBlank(token) && !token.posDetail.startsWith('記号'))
  if (!last) return false
  const { posDetail, conj = '' } = last
  if (posDetail.startsWith('助詞')) return !posDetail.includes('終助詞')
  if (isConjugating(last)) return /^(連用|仮定|未然)/.test(conj)
  return /^(連体詞|接頭詞)/.test(posDetail)
}
