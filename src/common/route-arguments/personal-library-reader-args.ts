import type { ReaderAnchor } from './reader-route-args'

interface PersonalLibraryReaderOptions {
  readonly unitId?: string
  readonly anchor?: ReaderAnchor
}

/** Which of the reader's own books the reader opens, and where in it. */
export class PersonalLibraryReaderArgs {
  constructor(
    readonly bookId: string,
    readonly options: PersonalLibraryReaderOptions = {},
  ) {}
}
