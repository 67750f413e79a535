import type { Context } from 'hono'
import type { Chapter } from './library/chapter'
import type { ChapterEntry, Work } from './library/work'
import { accountOf } from './request'
import type { State } from './state'
import { languageOf } from './words'

/** The words of the server for the state of a translation. */
type Projection = 'ready' | 'translating' | 'failed' | 'unavailable' | 'source_fallback'

export interface Edition {
  readonly locale: string
  readonly projection: Projection
}

export const isSameLanguage = (a: string, b: string): boolean => languageOf(a) === languageOf(b)

/** The language in which a reader wants to read: as this request says, as they have set it, else as their app speaks. */
export function contentLocale(c: Context, state: State): string | undefined {
  const account = accountOf(c, state)
  const set = account && state.profiles.of(account).content_locale
  return c.req.query('locale') || set || c.req.header('x-varnel-locale')
}

/**
 * In which language a work is given to who asks for it in that one. It stays in its own where nobody translates it, and
 * where its file speaks of a translation whose text nobody has put there.
 */
export function editionOf({ language, translations = {}, translatedInto }: Work, wanted = language): Edition {
  const [locale, projection] = Object.entries(translations).find(([it]) => isSameLanguage(it, wanted)) ?? []
  const isMissing = projection === 'ready' && !translatedInto().includes(locale!)
  if (!locale || !projection || isMissing || isSameLanguage(wanted, language)) {
    return { locale: language, projection: 'ready' }
  }
  return { locale, projection }
}

/** Title and summary follow the edition once they are translated; until then they are those of the source. */
export function titlesOf(work: Work, edition: Edition) {
  const { locale } = edition
  const translated = edition.projection === 'ready' ? work.translated?.[locale] : undefined
  const { title, summary } = translated ?? work
  return { title, summary: summary.trim(), locale, projection_status: statusOf(work, edition, !!translated) }
}

/** What a work is called wherever else it is named: as its own page says to who asks. */
export const titleFor = (c: Context, state: State, work: Work): string =>
  titlesOf(work, editionOf(work, contentLocale(c, state))).title

/** The same for a chapter. */
export function chapterTitleFor(c: Context, state: State, work: Work, entry: ChapterEntry): string {
  const { locale, projection } = editionOf(work, contentLocale(c, state))
  const isTranslated = locale !== work.language && projection === 'ready'
  return (isTranslated ? entry.read(locale)?.title : null) ?? entry.title
}

/** How a text in the work's directory fares that may have no translation yet. */
export const statusOf = ({ language }: Work, { locale, projection }: Edition, isTranslated: boolean): string =>
  isTranslated || locale === language || projection !== 'ready' ? projection : 'source_fallback'

export interface EditedChapter {
  /** None while there is no text in the language. */
  readonly text: Chapter | null
  readonly terms: Readonly<Record<string, unknown>>
}

export function chapterIn(work: Work, entry: ChapterEntry, wanted: string | undefined, mode?: string): EditedChapter {
  const source = entry.read()
  const { locale, projection } = editionOf(work, mode === 'source' ? work.language : wanted)
  if (locale === work.language) return { text: source, terms: { mode: 'source', projection_status: 'ready' } }
  if (projection === 'translating') {
    const terms = { locale, mode: 'translation', projection_status: projection, estimated_ready_after_seconds: 90 }
    return { text: null, terms }
  }
  if (projection !== 'ready')
    return { text: null, terms: { locale, mode: 'translation', projection_status: projection } }
  const text = entry.read(locale)
  if (text) return { text, terms: { mode: 'translation', projection_status: 'ready' } }
  return { text: source, terms: { mode: 'source', projection_status: 'source_fallback' } }
}
