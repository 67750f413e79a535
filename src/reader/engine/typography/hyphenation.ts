import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { developerLog } from '../../../core/developer-log'
import { ReaderDiscretionaryBreaks } from '../values/discretionary-breaks'
import { type HyphenationPatterns, wordBreaks } from './word-breaks'

const sources = {
  fr: () => import('hyphen/patterns/fr.js'),
  es: () => import('hyphen/patterns/es.js'),
} as const
type Language = keyof typeof sources

const patterns = new Map<Language, HyphenationPatterns>()

// Soft hyphens, word joiners and combining marks belong to a word, which then keeps its own breaks.
const wordCandidate = /[\u0300-\u036f\u00ad\u2060a-zà-öø-ÿœæ'’]{5,}/giu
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

function languageOf(span: ReaderInlineStyleSpan): Language | null {
  const [language] = (span.value ?? '').toLowerCase().split(/[-_]/)
  return span.kind === 'language' && (language === 'fr' || language === 'es') ? language : null
}

/** Fetches the patterns that a chapter asks for. To be awaited before its text is laid out. */
export async function loadReaderHyphenation(paragraphs: readonly ReaderChapterParagraph[]): Promise<void> {
  const languages = new Set(paragraphs.flatMap(({ inlineStyles }) => inlineStyles.map(languageOf)))
  const missing = [...languages].filter((language) => language !== null && !patterns.has(language)) as Language[]
  await Promise.all(
    missing.map(async (language) => {
      try {
        patterns.set(language, (await sources[language]()).default)
      } catch (error) {
        // The chapter is as readable without hyphens; the next one asks again.
        developerLog('readerHyphenation', 'Patterns not loaded', error)
      }
    }),
  )
}

/**
 * Where long French and Spanish words may be broken, inside text that the chapter marks with its language. The offsets
 * are those of the display text, in which `prefixLength` characters come before the body.
 */
export function readerHyphenateSource(
  body: string,
  inlineStyles: readonly ReaderInlineStyleSpan[],
  prefixLength: number,
): ReaderDiscretionaryBreaks {
  const languages = inlineStyles
    .filter(({ kind }) => kind === 'language')
    .map((span) => ({ ...span, language: languageOf(span) }))
  if (languages.length === 0) return ReaderDiscretionaryBreaks.none
  const unbroken = inlineStyles.filter(({ kind }) => unbrokenKinds.has(kind))

  const breaks: number[] = []
  for (const { 0: word, index: start } of body.matchAll(wordCandidate)) {
    const end = start + word.length
    const overlaps = (span: ReaderInlineStyleSpan) => span.startOffset < end && start < span.endOffset
    const isTied = isNoBreakSpace(body[start - 1]) || isNoBreakSpace(body[end])
    const span = languages.findLast(overlaps)
    const isWhollyIn = span && span.startOffset <= start && end <= span.endOffset
    if (!isWhollyIn || span.language === null || isTied || unbroken.some(overlaps)) continue
    for (const place of breaksOf(word, span.language)) {
      breaks.push(prefixLength + start + place + breaks.length)
    }
  }
  return breaks.length > 0 ? breaks : ReaderDiscretionaryBreaks.none
}

/** A chapter uses the same words again and again. */
const knownWords = new Map<string, readonly number[]>()

function breaksOf(word: string, language: Language): readonly number[] {
  const key = `${language} ${word}`
  let breaks = knownWords.get(key)
  const set = patterns.get(language)
  if (breaks || !set) return breaks ?? []
  const lowerCase = word.toLowerCase()
  // The patterns know an elision by the plain apostrophe.
  breaks = plainWord.test(lowerCase) ? wordBreaks(set, lowerCase.replaceAll('’', "'")) : []
  if (knownWords.size === 20_000) knownWords.clear()
  knownWords.set(key, breaks)
  return breaks
}

const isNoBreakSpace = (character: string | undefined) => character === '\u00a0' || character === '\u202f'
