export {}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/profile/spending': undefined
    '/profile/spending/recharge': undefined
    '/profile/creator-benefits': undefined
  }
}
