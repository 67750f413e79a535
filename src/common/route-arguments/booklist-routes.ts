interface BooklistPlace {
  /** A discussion of the booklist, and a reply in it that is to be seen. */
  readonly discussionId?: string
  readonly replyId?: string
  /** Opens on the discussions instead of the works. */
  readonly openDiscussion?: boolean
}

export class BooklistDetailArgs {
  constructor(
    readonly collectionId: string,
    readonly place: BooklistPlace = {},
  ) {}
}

/** The booklist to edit; opened without, the page makes a new one. */
export class CollectionManageArgs {
  constructor(
    readonly collectionId: string,
    readonly pickFirstBook = false,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/booklist-detail': BooklistDetailArgs
    '/discussion-detail': BooklistDetailArgs
    '/shelf/collection-manage': CollectionManageArgs | undefined
    /** What the reader has already said they wish for; the page begins with it at once. */
    '/explore/ai-booklist-create': string | undefined
    '/explore/booklists': undefined
  }
}
