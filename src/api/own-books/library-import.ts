import { type ModelOf, model, object, objectOrNull, text, textOrNull, word } from '../../core/model'
import { PersonalLibraryLanguageComparison } from './library-book'

const importStatuses = [
  ...['queued', 'parsing', 'ready', 'failed', 'committed', 'cancelled', 'expired', 'unknown'],
] as const

/** A file's name without its ending: what its owner calls it. */
export const fileTitle = (fileName: string): string => fileName.replace(/^(.+)\.[^.]*$/s, '$1').trim()

/** A file on its way to becoming a book. */
export const PersonalLibraryImport = model(
  {
    sessionId: text('session_id'),
    status: word('status', importStatuses, 'unknown'),
    originalFileName: text('original_file_name'),
    /** What the file itself says. */
    suggestedTitle: text('suggested_title'),
    suggestedAuthor: text('suggested_author'),
    detectedLocale: object('language_detection', text('locale')),
    /** "detected" where the server is sure of the language. */
    detectionStatus: object('language_detection', text('status')),
    language: objectOrNull('language', PersonalLibraryLanguageComparison),
    errorCode: textOrNull('error_code'),
    committedBookId: textOrNull('committed_book_id'),
  },
  {
    defaultTitle: ({ originalFileName, suggestedTitle }) => fileTitle(originalFileName) || suggestedTitle,
  },
)
export interface PersonalLibraryImport extends ModelOf<typeof PersonalLibraryImport> {}
