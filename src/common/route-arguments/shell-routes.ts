export {}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/': undefined
    '/splash': undefined
    '/home': undefined
    '/explore': undefined
    '/create-center': undefined
    '/shelf': undefined
    '/profile': undefined
  }
}
