import type { RoutesOf } from '../../navigation/route'

export const walletRoutes: RoutesOf<'/profile/spending' | '/profile/spending/recharge' | '/profile/creator-benefits'> =
  {
    '/profile/spending': { load: () => import('../../pages/wallet/spending-page') },
    '/profile/spending/recharge': { load: () => import('../../pages/wallet/coin-recharge-page') },
    '/profile/creator-benefits': { load: () => import('../../pages/wallet/creator-benefits-page') },
  }
