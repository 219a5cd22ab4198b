/** Why an e-book file can't be read. */
export type BookFileReason = 'format' | 'pdf' | 'large' | 'encoding' | 'broken' | 'drm' | 'empty'

export class BookFileFailure extends Error {
  override name = 'BookFileFailure'

  constructor(readonly reason: BookFileReason) {
    super(reason)
  }
}
