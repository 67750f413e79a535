/** A place in a chapter's text. */
export interface ReaderAnchor {
  readonly charStart: number
  readonly paragraphIndex: number
}

interface ReaderRouteOptions {
  readonly chapterId?: string
  readonly contentLocale?: string
  readonly anchor?: ReaderAnchor
  /** Opens the chapter's comments once the chapter is shown. */
  readonly showChapterComments?: boolean
}

/** Which work "/reader" opens, and where in it. The place only counts together with a chapter. */
export class ReaderRouteArgs {
  constructor(
    readonly workId: string,
    readonly options: ReaderRouteOptions = {},
  ) {}
}
