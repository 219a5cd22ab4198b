import type { Db } from '@/core/db/database'
import { relocateSaved, type SentenceList } from '@/core/db/relocate-saved'
import type { DbItem } from '@/core/db/schema'
import { splitArticle } from './article-text'

type StoredArticle = Pick<DbItem, 'key' | 'title' | 'articleText'>

export const sentenceListOf = ({ key, title, articleText }: StoredArticle): SentenceList => ({
  key,
  title,
  lines: splitArticle(articleText ?? '').lines,
})

/** Moves the user's position and saved lines to the new text of an article. */
export function followNewText(db: Db, before: StoredArticle, articleText: string): void {
  if (!before.articleText || before.articleText === articleText) return
  relocateSaved(db, [sentenceListOf(before)], [sentenceListOf({ ...before, articleText })])
}
