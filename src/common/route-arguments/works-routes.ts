import type { ReaderRouteArgs } from './reader-route-args'

/** Which work "/book-detail" shows. */
export class BookDetailArguments {
  constructor(
    readonly workId: string,
    /** Drawn in a sheet over the present page, which has no bar of its own. */
    readonly isInSheet?: boolean,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/reader': ReaderRouteArgs
    '/book-detail': BookDetailArguments
    '/book-detail/reviews': BookDetailArguments
  }
}
