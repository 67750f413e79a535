import type { Json } from '../../core/json'
import { type Field, flag, int, type ModelOf, model, objectOrNull, text, texts } from '../../core/model'

/** How much of something an account has used, and how much it may. */
export const PersonalLibraryQuota = model({ used: int('used'), limit: int('limit') })
export interface PersonalLibraryQuota extends ModelOf<typeof PersonalLibraryQuota> {}

const PersonalLibraryTermsStatus = model({ version: text('version'), accepted: flag('accepted') })

const quotaOrNull = (key: string) => objectOrNull(key, PersonalLibraryQuota)
const quota =
  (key: string): Field<PersonalLibraryQuota> =>
  (map) =>
    quotaOrNull(key)(map) ?? { used: 0, limit: 0 }
const terms = (key: string) => objectOrNull(key, PersonalLibraryTermsStatus)

const whenEnabled =
  (isOn: (value: unknown) => boolean, key: string): Field<boolean> =>
  (map) =>
    map.enabled === true && isOn(map[key])
const isTrue = (value: unknown) => value === true

/** What the server lets this account do with books of its own. */
export const PersonalLibraryCapabilities = model(
  {
    enabled: flag('enabled'),
    translationEnabled: flag('translation_enabled'),
    sharingEnabled: whenEnabled(isTrue, 'sharing_enabled'),
    aiExplainEnabled: whenEnabled((value) => value !== false, 'ai_explain_enabled'),
    annotationsEnabled: whenEnabled(isTrue, 'annotations_enabled'),
    /** "share" where the readers of a shared book may talk about it. */
    commentsScope: (map: Json) => (map.enabled === true && text('comments_scope')(map)) || 'off',
    searchEnabled: whenEnabled(isTrue, 'search_enabled'),
    /** Endings of the files that can be imported. */
    formats: texts('formats'),
    maxFileBytes: int('max_file_bytes'),
    books: quota('books'),
    bytes: quota('bytes'),
    activeImports: quota('active_imports'),
    dailyTranslationChars: quotaOrNull('daily_translation_chars'),
    translationTerms: terms('translation_terms'),
    sharingTerms: terms('sharing_terms'),
  },
  { commentsEnabled: ({ enabled, commentsScope }) => enabled && commentsScope === 'share' },
)
export interface PersonalLibraryCapabilities extends ModelOf<typeof PersonalLibraryCapabilities> {}
