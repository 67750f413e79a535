import type { PersonalLibraryReaderArgs } from './personal-library-reader-args'

/** An import that is under way; without one, the page begins with choosing a file. */
export class PersonalLibraryImportArgs {
  constructor(readonly sessionId: string) {}
}

export class PersonalLibraryBookArgs {
  constructor(readonly bookId: string) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/shelf/personal-library/import': PersonalLibraryImportArgs | undefined
    '/shelf/personal-library/book': PersonalLibraryBookArgs
    '/shelf/personal-library/reader': PersonalLibraryReaderArgs
  }
}
