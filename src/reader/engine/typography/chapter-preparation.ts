import type { ReaderChapterParagraph } from '../../../api/reader/chapter/chapter-paragraph'
import type { ReaderInlineStyleSpan } from '../../../api/reader/chapter/inline-style-span'
import { VarnelWebDeferredFonts, waitForLetters } from '../../../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import type { ReaderFontFamily } from '../../look/reading-options'
import type { TextStyle } from '../../look/text-style'
import { bringBlockParts } from '../blocks/bring-blocks'
import { browserTextLayout } from '../layout/browser-text-layout'
import { measureText } from '../layout/text-layout'
import { isReaderBlock } from '../pagination/paragraph-kind'
import type { ReaderText } from '../values/reader-text'
import { loadReaderHyphenation } from './hyphenation'
import { readerParagraphBaseStyle } from './paragraph-style'
import { type ReaderSourceTypeface, readerLetterformFace, readerSourceTypeface } from './source-typefaces'

/**
 * Fetches what a chapter's text needs before it can be measured: its letters, the faces that it names itself, the
 * patterns that divide its words and what lays out its blocks. Returns whether all came in time; else the chapter is to be
 * laid out again when letters arrive.
 */
export async function prepareReaderChapter(chapter: ReaderText, family: ReaderFontFamily): Promise<boolean> {
  const { locale, title, paragraphs } = chapter
  // The heading is always set in the serif face.
  const inSerif = family === 'serif' ? paragraphs : []
  const text = [title, ...inSerif.map(({ body }) => body)].join('')
  const tag = locale?.trim() || VarnelTypographyState.locale.peek().tag
  const [letters, ownLetters] = await Promise.all([
    VarnelWebDeferredFonts.ensureForLocaleTag(tag, text, inSerif.map(italicsOf).join('')),
    // Patterns that come late are done without: the words are then not divided.
    waitForLetters([...paragraphs.flatMap(loadOwnFaces), loadReaderHyphenation(paragraphs)]),
    paragraphs.some(isReaderBlock) && bringBlockParts(),
  ])
  return letters && ownLetters
}

/**
 * Lets the browser make a typeface ready while a chapter is still on its way: the first text in it costs some milliseconds
 * more, which the first page would pay for. `words` are some that are known already, such as the work's title.
 */
export async function prepareReaderFace(style: TextStyle, words: string): Promise<void> {
  await VarnelWebDeferredFonts.ensureForLocaleTag(style.locale ?? VarnelTypographyState.locale.peek().tag, words)
  const paragraph = {
    pieces: [{ text: words }],
    style,
    direction: 'ltr',
    align: 'start',
    width: null,
    textScale: 1,
  } as const
  measureText(browserTextLayout, paragraph, ({ height }) => height)
}

function italicsOf({ body, format, inlineStyles }: ReaderChapterParagraph): string {
  if (readerParagraphBaseStyle({}, format, false).italic) return body
  return inlineStyles
    .filter(({ kind }) => kind === 'italic' || kind === 'emphasis')
    .map((span) => body.slice(span.startOffset, span.endOffset))
    .join('')
}

const loadOwnFaces = ({ body, inlineStyles }: ReaderChapterParagraph): readonly Promise<unknown>[] =>
  inlineStyles.map(async (span) => {
    const face = faceOf(span)
    if (!face?.declare) return
    await face.declare()
    await document.fonts.load(`16px ${face.family}`, body.slice(span.startOffset, span.endOffset))
  })

function faceOf({ kind, value }: ReaderInlineStyleSpan): ReaderSourceTypeface | null {
  if (kind === 'typeface') return readerSourceTypeface(value)
  return kind === 'letterform' ? readerLetterformFace : null
}
