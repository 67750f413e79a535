import type { ReaderBookmarkPosition } from '../../api/reader/bookmark'
import type { ReaderTrialNextAnchor } from '../../api/reader/chapter/chapter-access'

/** A place in a chapter's text. */
export interface ReaderAnchor {
  readonly charStart: number
  readonly paragraphIndex: number
}

interface ReaderRouteOptions {
  /** What the work is called, for the first moments. */
  readonly title?: string
  /** Has to be a chapter of the work. */
  readonly chapterId?: string
  /** The language to read in, until the reader chooses another one. */
  readonly contentLocale?: string
  /** Where in the chapter. */
  readonly anchor?: ReaderAnchor
  /** The same for a place that may have been made in another version of the text. */
  readonly bookmarkPosition?: ReaderBookmarkPosition
  /** Opens the comments once the chapter is shown: of the paragraph at `bookmarkPosition`, or of the chapter, at its end. */
  readonly showComments?: boolean
  /** Where a free preview goes on. Counts only without a chapter. */
  readonly nextAnchor?: ReaderTrialNextAnchor
}

/** Which work "/reader" opens, and where in it. Without a chapter it opens where the reader left it. */
export class ReaderRouteArgs {
  constructor(
    readonly workId: string,
    readonly options: ReaderRouteOptions = {},
  ) {}
}
