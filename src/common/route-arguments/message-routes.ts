export {}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/home/notification-center': undefined
    '/home/notification-group': undefined
    '/home/direct-message-requests': undefined
    '/direct-message': undefined
  }
}
