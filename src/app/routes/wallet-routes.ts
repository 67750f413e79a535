import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const walletRoutes: RoutesOf<'/profile/spending' | '/profile/spending/recharge' | '/profile/creator-benefits'> =
  {
    '/profile/spending': placeholder,
    '/profile/spending/recharge': placeholder,
    '/profile/creator-benefits': placeholder,
  }
