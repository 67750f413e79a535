/** An author's view of one of their works. */
export class CreatorWorkArgs {
  constructor(
    readonly workId: string,
    /** Opens only the place where its next chapters are written. */
    readonly isForChapters = false,
  ) {}
}

export class CreatorWorkStatsArgs {
  constructor(
    readonly workId: string,
    readonly title = '',
    readonly isDraft = false,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/create-center/drafts': undefined
    /** The id of the draft to go on with; without one a new work is begun. */
    '/create-center/publish-flow': string | undefined
    '/create-center/update-serial': undefined
    '/create-center/selection': undefined
    '/create-center/creator-work-detail': CreatorWorkArgs
    '/create-center/creator-work-stats': CreatorWorkStatsArgs
  }
}
