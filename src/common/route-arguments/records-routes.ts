export {}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/profile/notes-highlights': undefined
    '/profile/reading-marks': undefined
    '/profile/reading-marks/book': undefined
    '/profile/recently-viewed': undefined
    '/profile/reading-week': undefined
    '/profile/liked-content': undefined
    '/profile/my-ratings': undefined
  }
}
