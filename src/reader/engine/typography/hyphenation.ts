import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { developerLog } from '../../../core/developer-log'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'

const sources = {
  fr: () => import('hyphen/fr'),
  es: () => import('hyphen/es'),
} as const
type Sourced = keyof typeof sources
type Language = Sourced | 'de'

// The last consonant ahead of a vowel begins a syllable, and so do those that are spoken as one.
const germanSyllable = /[aeiouyäöü]+[^aeiouyäöü]*?(?=(?:sch|ch|ck|ph|th|p?fl|[bdfgkpt]r|[^aeiouyäöü])[aeiouyäöü])/g

/** Good enough for words that no line has room for: the patterns for all German words weigh as much as the first screen. */
const hyphenateGerman = (word: string) =>
  word.replace(germanSyllable, (part, start: number) => (start + part.length > 1 ? `${part}\u00ad` : part))

const hyphenators = new Map<Language, (text: string) => string>([['de', hyphenateGerman]])

// Soft hyphens, word joiners and combining marks belong to a word, which then keeps its own breaks.
const wordCandidate = /[\u0300-\u036f\u00ad\u2060A-Za-zÀ-ÖØ-öø-ÿŒœ'’]{5,}/g
const plainWord = /^[a-zà-öø-ÿœæ'’]+$/
const unbrokenKinds: ReadonlySet<string> = new Set([
  'ruby',
  'bouten',
  'gaiji_note',
  'warichu',
  'no_break',
  'sup',
  'sub',
  'tcy',
])

function languageOf(span: ReaderInlineStyleSpan): Sourced | null {
  const [language] = (span.value ?? '').toLowerCase().split(/[-_]/)
  return span.kind === 'language' && (language === 'fr' || language === 'es') ? language : null
}

/** Fetches the patterns that a chapter asks for. To be awaited before its text is laid out. */
export async function loadReaderHyphenation(paragraphs: readonly ReaderChapterParagraph[]): Promise<void> {
  const languages = new Set(paragraphs.flatMap(({ inlineStyles }) => inlineStyles.map(languageOf)))
  const missing = [...languages].filter((language) => language !== null && !hyphenators.has(language)) as Sourced[]
  await Promise.all(
    missing.map(async (language) => {
      try {
        hyphenators.set(language, (await sources[language]()).hyphenateSync)
      } catch (error) {
        // The chapter is as readable without hyphens; the next one asks again.
        developerLog('readerHyphenation', 'Patterns not loaded', error)
      }
    }),
  )
}

/**
 * Where long French and Spanish words may be broken, inside text that the chapter marks with its language, and German
 * ones of more than `longestGerman` letters. The offsets are those of the display text, in which `prefixLength` characters
 * come before the body.
 */
export function readerHyphenateSource(
  body: string,
  inlineStyles: readonly ReaderInlineStyleSpan[],
  prefixLength: number,
  longestGerman = Number.POSITIVE_INFINITY,
): ReaderDiscretionaryBreaks {
  const languages = inlineStyles
    .filter(({ kind }) => kind === 'language')
    .map((span) => ({ ...span, language: languageOf(span) }))
  if (languages.length === 0 && body.length <= longestGerman) return ReaderDiscretionaryBreaks.none
  const unbroken = inlineStyles.filter(({ kind }) => unbrokenKinds.has(kind))

  const breaks: number[] = []
  for (const { 0: word, index: start } of body.matchAll(wordCandidate)) {
    const end = start + word.length
    const span = languages.findLast((candidate) => overlaps(candidate, start, end))
    const language = span ? span.language : word.length > longestGerman ? 'de' : null
    if (language === null || (span && (span.startOffset > start || end > span.endOffset))) continue
    if (isNoBreakSpace(body[start - 1]) || isNoBreakSpace(body[end])) continue
    if (unbroken.some((candidate) => overlaps(candidate, start, end))) continue
    for (const place of breaksOf(word, language)) breaks.push(prefixLength + start + place + breaks.length)
  }
  return breaks.length > 0 ? breaks : ReaderDiscretionaryBreaks.none
}

const overlaps = (span: ReaderInlineStyleSpan, start: number, end: number) =>
  span.startOffset < end && start < span.endOffset

/** A chapter uses the same words again and again. */
const newWords = () => new Map<string, readonly number[]>()
const knownWords = { fr: newWords(), es: newWords(), de: newWords() }

function breaksOf(word: string, language: Language): readonly number[] {
  const known = knownWords[language]
  let breaks = known.get(word)
  const hyphenate = hyphenators.get(language)
  if (breaks || !hyphenate) return breaks ?? []
  const lowerCase = word.toLowerCase()
  // The patterns know an elision by the plain apostrophe.
  const parts = plainWord.test(lowerCase) ? hyphenate(lowerCase.replaceAll('’', "'")).split('\u00ad') : []
  let end = 0
  breaks = parts.slice(0, -1).map((part) => {
    end += part.length
    return end
  })
  if (known.size === 20_000) known.clear()
  known.set(word, breaks)
  return breaks
}

const isNoBreakSpace = (character: string | undefined) => character === '\u00a0' || character === '\u202f'
