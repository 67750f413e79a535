import type { PersonalLibraryReaderArgs } from './personal-library-reader-args'

declare module '../../navigation/route' {
  interface RouteArguments {
    '/shelf/personal-library/import': undefined
    '/shelf/personal-library/book': undefined
    '/shelf/personal-library/reader': PersonalLibraryReaderArgs
  }
}
