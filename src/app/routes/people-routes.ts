import { UserHomeArgs } from '../../common/route-arguments/people-routes'
import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const peopleRoutes: RoutesOf<'/user-home' | '/profile/follow-list'> = {
  '/user-home': {
    load: () => import('../../pages/users/user-home-page'),
    guests: ({ userId }) => userId !== null,
    address: ({ userId }) => new UserHomeArgs(userId || null),
  },
  '/profile/follow-list': placeholder,
}
