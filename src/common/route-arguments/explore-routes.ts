import type { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { RankingQuestion } from '../../api/explore/explore-api'
import type { ExploreTypeCardKind } from '../../api/explore/type-card-kind'

/** With what the rankings open; everything can be changed there. */
export class RankingsArgs {
  constructor(
    readonly filter: {
      readonly board?: Exclude<RankingQuestion['board'], 'discussed'>
      readonly categoryKey?: string
      readonly bookTags?: BookTagSelection
    } = {},
  ) {}
}

export type WorkListKind = 'daily' | 'ranking' | 'recentUpdates' | 'topRated' | 'category'

export class WorkListArgs {
  constructor(
    readonly kind: WorkListKind,
    /** Of the kind "category". */
    readonly category?: ExploreTypeCardKind,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/explore/work-list': WorkListArgs | undefined
    '/explore/rankings': RankingsArgs | undefined
    '/home/search': undefined
  }
}
