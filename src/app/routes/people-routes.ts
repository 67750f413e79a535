import { FollowListArgs, UserHomeArgs } from '../../common/route-arguments/people-routes'
import type { RoutesOf } from '../../navigation/route'

export const peopleRoutes: RoutesOf<'/user-home' | '/profile/follow-list'> = {
  '/user-home': {
    load: () => import('../../pages/users/user-home-page'),
    guests: ({ userId }) => userId !== null,
    address: ({ userId }) => new UserHomeArgs(userId || null),
  },
  '/profile/follow-list': {
    load: () => import('../../pages/profile/follows/follow-list-page'),
    address: ({ userId, kind }) =>
      userId ? new FollowListArgs(userId, kind === 'followers' ? kind : 'following') : null,
  },
}
