import type { Db } from '@/core/db/database'
import { type CutText, followWords } from '@/core/db/follow-words'
import type { DbItem } from '@/core/db/schema'
import { splitArticle } from './article-text'

type StoredArticle = Pick<DbItem, 'key' | 'title' | 'articleText'>

export const cutTextOf = ({ key, title, articleText }: StoredArticle): CutText => ({
  key,
  title,
  lines: splitArticle(articleText ?? '').lines,
})

/** Takes the user's place and saved lines along when the article gets another text. */
export function followNewText(db: Db, before: StoredArticle, articleText: string): void {
  if (!before.articleText || before.articleText === articleText) return
  followWords(db, [cutTextOf(before)], [cutTextOf({ ...before, articleText })])
}
