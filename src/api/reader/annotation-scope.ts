/** What a reader's marks belong to: a work, or a book of their own library. */
export interface ReaderAnnotationScope {
  /** Tells scopes of both kinds apart. */
  readonly key: string
  readonly id: string
  readonly isPersonal: boolean
}

const personalKey = (bookId: string) => `personal|${bookId}`

export const ReaderAnnotationScope = {
  personalKey,
  work: (id: string): ReaderAnnotationScope => ({ key: id, id, isPersonal: false }),
  personalBook: (id: string): ReaderAnnotationScope => ({ key: personalKey(id), id, isPersonal: true }),
}
