import type { Context } from 'hono'
import type { Account } from '../accounts'
import { contentLocale, isSameLanguage } from '../editions'
import type { OwnBook, Unit } from '../own-books/own-books'
import type { State } from '../state'
import { userOf } from './users'

const charactersIn = ({ body }: Unit) => [...body.replace(/!\[.*?\]\(varnel-epub:\w+\)|\s/g, '')].length

/** How far a chapter is translated; without a locale nobody asked. */
export function translationStatus(book: OwnBook, unit: Unit, locale: string | undefined): string | null {
  if (!locale) return null
  const translation = unit.translations[locale]
  if (!translation) return localesOf(book).includes(locale) ? 'not_applicable' : 'unavailable'
  if (translation.readyAt <= Date.now()) return 'ready'
  const first = book.units.find((it) => (it.translations[locale]?.readyAt ?? 0) > Date.now())
  return first === unit ? 'translating' : 'queued'
}

const localesOf = ({ units }: OwnBook) => [...new Set(units.flatMap(({ translations }) => Object.keys(translations)))]

const readyUnits = (book: OwnBook, locale: string) =>
  book.units.filter((unit) => translationStatus(book, unit, locale) === 'ready').length

export function ownBookAnswer(c: Context, state: State, account: Account, book: OwnBook) {
  const isOwner = book.ownerId === account.userId
  const [locale] = localesOf(book)
  return {
    book_id: book.id,
    role: isOwner ? 'owner' : 'recipient',
    title: book.title,
    author_name: book.author,
    format: book.format,
    source_locale: book.locale,
    chapterization_status: book.isCut ? 'fallback' : 'detected',
    unit_count: book.units.length,
    total_display_chars: book.units.reduce((sum, unit) => sum + charactersIn(unit), 0),
    sync_version: book.version,
    translated_units: locale ? readyUnits(book, locale) : 0,
    reading_state: state.ownBooks.placeOf(account, book.id),
    translation_locale: locale ?? null,
    translation_state: locale ? 'active' : 'inactive',
    shared_by: isOwner ? null : (userOf(c, state, book.ownerId)?.display_name ?? null),
    updated_at: book.updatedAt,
    cover_sha256: book.cover?.sha256 ?? null,
  }
}

export function ownBookDetail(c: Context, state: State, account: Account, book: OwnBook) {
  const locales = localesOf(book)
  return {
    book: ownBookAnswer(c, state, account, book),
    language: comparisonOf(c, state, book.locale),
    translations: locales.map((target_locale) => {
      const statuses = book.units.map((unit) => translationStatus(book, unit, target_locale))
      const count = (...wanted: readonly string[]) => statuses.filter((it) => it && wanted.includes(it)).length
      return {
        translation_id: `${book.id}.${target_locale}`,
        target_locale,
        method: 'model',
        mode: 'whole_book',
        status: 'active',
        progress: {
          translatable_units: count('ready', 'translating', 'queued'),
          ready_units: count('ready'),
          in_progress_units: count('translating', 'queued'),
          deferred_units: 0,
          failed_units: 0,
        },
      }
    }),
    readable_translations: locales.map((locale) => ({ locale, translated_units: readyUnits(book, locale) })),
    units: book.units.map((unit, index) => ({
      unit_id: unit.id,
      unit_no: index + 1,
      title: unit.title,
      display_count: charactersIn(unit),
      boilerplate: unit.isBoilerplate,
      translation_status: translationStatus(book, unit, locales[0]),
    })),
  }
}

export function comparisonOf(c: Context, state: State, locale: string) {
  const reader_locale = contentLocale(c, state) ?? 'zh-Hans'
  const isSame = isSameLanguage(locale, reader_locale)
  return {
    reader_locale,
    language_match: locale === '' ? 'uncertain' : isSame ? 'same' : 'different',
    translation_suggested: false,
    translation_available: false,
  }
}

export function unitAnswer(book: OwnBook, unit: Unit, view: string, locale: string | undefined) {
  const status = translationStatus(book, unit, view === 'source' ? undefined : locale)
  const translation = status === 'ready' && locale ? unit.translations[locale] : null
  const index = book.units.indexOf(unit)
  const named = new Set([...unit.body.matchAll(/varnel-epub:([0-9a-f]{64})/g)].map(([, sha256]) => sha256))
  return {
    unit_id: unit.id,
    unit_no: index + 1,
    title: translation?.title ?? unit.title,
    body: translation?.body ?? unit.body,
    illustrations: book.pictures
      .filter(({ sha256 }) => named.has(sha256))
      .map(({ sha256, width, height }) => ({ sha256, width, height })),
    footnotes: translation ? [] : unit.footnotes.map((note, at) => ({ ...note, footnote_no: at + 1 })),
    view: translation ? 'translated' : 'source',
    locale: translation ? locale : book.locale,
    translation_status: status,
    previous_unit_id: book.units[index - 1]?.id ?? null,
    next_unit_id: book.units[index + 1]?.id ?? null,
  }
}
