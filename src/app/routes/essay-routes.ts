import { EssayDetailArgs, EssayTopicArgs } from '../../common/route-arguments/essay-routes'
import type { RoutesOf } from '../../navigation/route'

export const essayRoutes: RoutesOf<
  '/essay-detail' | '/essay-detail/topic' | '/create-center/essay-compose' | '/profile/essay-favorites'
> = {
  '/essay-detail': {
    load: () => import('../../pages/essays/essay-detail-page'),
    guests: true,
    address: ({ essayId }) => (essayId ? new EssayDetailArgs(essayId) : null),
  },
  '/essay-detail/topic': {
    load: () => import('../../pages/essays/essay-topic-page'),
    guests: true,
    address: ({ topicKey }) => (topicKey ? new EssayTopicArgs(topicKey) : null),
  },
  '/create-center/essay-compose': { load: () => import('../../pages/essays/essay-compose-page') },
  '/profile/essay-favorites': { load: () => import('../../pages/profile/records/essay-favorites-page') },
}
