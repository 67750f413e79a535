interface EssayPlace {
  readonly openComments?: boolean
  readonly commentId?: string
  readonly replyId?: string
  /** The comment that led here is gone, which the reader should hear. */
  readonly missingComment?: boolean
}

export class EssayDetailArgs {
  constructor(
    readonly essayId: string,
    readonly place: EssayPlace = {},
  ) {}
}

export class EssayTopicArgs {
  constructor(
    readonly topicKey: string,
    readonly topicName = '',
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/essay-detail': EssayDetailArgs
    '/essay-detail/topic': EssayTopicArgs
    /** The essay to change; without one a new one is written. */
    '/create-center/essay-compose': string | undefined
    '/profile/essay-favorites': undefined
  }
}
