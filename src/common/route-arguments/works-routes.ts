import type { ReaderRouteArgs } from './reader-route-args'

/** What the reader has seen of a work before its page opens; it stands there from the first frame. */
export interface KnownWork {
  readonly title: string
  readonly author?: string
  readonly coverUrl?: string | null
  readonly sourceLocale?: string | null
}

/** Which work "/book-detail" shows. */
export class BookDetailArguments {
  readonly known?: KnownWork

  constructor(
    readonly workId: string,
    /** Drawn in a sheet over the present page, which has no bar of its own. */
    readonly isInSheet?: boolean,
    known?: KnownWork,
  ) {
    if (!known) return
    // A whole work brings its directory along.
    const { title, author, coverUrl, sourceLocale } = known
    this.known = { title, author, coverUrl, sourceLocale }
  }
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/reader': ReaderRouteArgs
    '/book-detail': BookDetailArguments
    '/book-detail/reviews': BookDetailArguments
  }
}
