import type { ReaderTrialNextAnchor } from '../../api/reader/chapter/chapter-access'
import { VarnelLocaleTag } from '../../text/locale-tag'
import type { ReaderText } from '../engine/values/reader-text'
import { alignUtf16Offset, type ReaderSpot, readerParagraphAt } from './reader-place'

/** How much text a preview is taken to have shown of a paragraph of unknown length, in characters. */
const usualRest = 600

/**
 * Where reading goes on behind a preview. The anchor counts in the source text: in a translation, the nearest sentence that
 * begins at about the same share of the paragraph is taken.
 */
export const readerSpotOfTrial =
  (anchor: ReaderTrialNextAnchor): ReaderSpot =>
  (chapter) => ({ paragraphIndex: anchor.paragraphIndex, charStart: charStartOf(anchor, chapter) })

function charStartOf(anchor: ReaderTrialNextAnchor, chapter: ReaderText): number {
  const { body = '' } = readerParagraphAt(chapter, anchor.paragraphIndex) ?? {}
  const { charOffset, translatedCharOffset, translatedLocale, sourceParagraphLength } = anchor
  if (charOffset <= 0 || body === '') return 0
  const characters = Array.from(body)
  const unitsBefore = (count: number) => characters.slice(0, count).join('').length
  if (chapter.mode === 'source' || chapter.projectionStatus === 'source') return unitsBefore(charOffset)
  const isSameText = !translatedLocale || !chapter.locale || isSameLanguage(translatedLocale, chapter.locale)
  if (translatedCharOffset !== null && isSameText) return alignUtf16Offset(body, translatedCharOffset)
  if (characters.length < 2) return 0
  const share = sourceParagraphLength
    ? clamp(charOffset / sourceParagraphLength, 0.1, 0.95)
    : clamp(charOffset / (charOffset + usualRest), 0.1, 0.9)
  const guess = clamp(Math.round(characters.length * share), 1, characters.length - 1)
  let start = sentenceEndBefore(characters, guess) ?? wordEndBefore(characters, guess) ?? guess
  while (start < guess && /\s/.test(characters[start]!)) start++
  return unitsBefore(start)
}

/** Close enough to the guess that nobody reads much twice. */
function sentenceEndBefore(characters: readonly string[], guess: number): number | undefined {
  const from = clamp(Math.floor(guess * 0.85), 1, guess)
  for (let index = guess - 1; index >= from - 1; index--) {
    if (!/[。.！!？?；;…।۔]/.test(characters[index]!)) continue
    let end = index + 1
    while (/[”’"')\]}）」』】》»]/.test(characters[end] ?? '')) end++
    if (end >= from && end <= guess && end < characters.length) return end
  }
}

function wordEndBefore(characters: readonly string[], guess: number): number | undefined {
  for (let end = guess; end >= clamp(guess - 16, 1, guess); end--) {
    if (!/[0-9A-Za-zÀ-ɏЀ-ӿ]/.test(characters[end - 1]!)) return end
  }
}

const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

const isSameLanguage = (a: string, b: string) =>
  VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(a)) ===
  VarnelLocaleTag.languageNameKey(VarnelLocaleTag.parse(b))
