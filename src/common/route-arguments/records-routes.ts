/** Of which work the marks are shown. */
export class ReadingMarksBookArgs {
  constructor(
    readonly workId: string,
    readonly title: string,
  ) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/profile/notes-highlights': undefined
    '/profile/reading-marks': undefined
    '/profile/reading-marks/book': ReadingMarksBookArgs
    '/profile/recently-viewed': undefined
    '/profile/reading-week': undefined
    '/profile/liked-content': undefined
    '/profile/my-ratings': undefined
  }
}
