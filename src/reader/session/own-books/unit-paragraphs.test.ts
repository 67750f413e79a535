/*
 * Checks how the text of a unit is divided into the server's paragraphs and into those shown, and
 * how places travel between the two. The first group covers the division itself, with offsets,
 * comment counts and footnotes. The second sends highlights, bookmarks, explained passages and
 * comment anchors through the same map, partly against a text that has since changed. Small
 * helpers build the maps, so each case needs only a string. Pictures matter throughout, since one
 * inside a server paragraph splits it into several shown ones.
 */
import { describe, expect, it } from 'vitest'
import { ReaderFootnote } from '../../../api/reader/chapter/text-marks'
import { readerExplainRecords } from '../../../api/reader/explain-record'
import { ReaderHighlight } from '../../../api/reader/highlight'
import { sha256Hex } from '../../../core/digest'
import { PersonalUnitParagraphMap } from './personal-unit-paragraph-map'
import { bookmarkPositionOf, resolveBookmarkPosition } from './unit-bookmarks'
import { highlightDraftsOf, placeHighlight } from './unit-highlights'
import { explainRangesOf, explainRequestOf, paragraphCommentAnchorOf } from './unit-passages'

const digest = 'a'.repeat(64)
/**
 * 84 characters long, which the offsets behind a picture below depend on.
 */
const picture = `![Map](varnel-epub:${digest})`
const of = (text: string) =>
  PersonalUnitParagraphMap.parse({ unitId: 'u', text, emptyText: 'Nothing here', images: new Map() })
const stored = (text: string) => of(text).protocolParagraphs.map((paragraph) => paragraph.text)
const shown = (text: string) => of(text).uiParagraphs.map(({ body }) => body)

describe('paragraphs', () => {
  // One line break does not part paragraphs, a blank line does. The no-break space is not white
  // space to the server, so it makes a paragraph of its own, while a text of plain blanks has
  // none.
  it.each([
    ['A\n\nB', ['A', 'B']],
    ['A\nB', ['A\nB']],
    ['A\n \t\nB', ['A', 'B']],
    ['A\r\n\r\nB', ['A', 'B']],
    ['A\u2028\u2028B', ['A', 'B']],
    ['A\n\n  B', ['A', 'B']],
    ['\n\n A\n\n\u00a0\n\nB', ['A', '\u00a0', 'B']],
    [' \n\t\n', []],
  ])('are divided as the server divides %j', (text, expected) => expect(stored(text)).toEqual(expected))

  it('know where they stand in the text', () => {
    const map = of('\n\nAB\n\nC')
    expect(map.uiParagraphs).toMatchObject([
      { paragraphId: 'u-0', startOffset: 2, endOffset: 4 },
      { paragraphId: 'u-1', startOffset: 6, endOffset: 7 },
    ])
  })

  // Shown are A, "B and C", the picture and D, as 0 to 3. Indexes outside are held to the nearest
  // end, and the picture's index 2 leads to the text before it.
  it('have their like in a translation that joins some and moves a picture', () => {
    const map = of(`A\n\nB and C\n\n${picture}\n\nD`)
    const places = [-1, 0, 1, 2, 3, 9].map((index) => map.likeOf(index).paragraphIndex)
    expect(places).toEqual([0, 0, 1, 1, 3, 3])
  })

  // A picture is split off only when it has a line to itself and its digest is in lower case. An
  // empty text shows the substitute sentence.
  it.each([
    [`Intro\n${picture}\nOutro`, ['Intro', picture, 'Outro']],
    [`Intro\r\n${picture}\rOutro`, ['Intro', picture, 'Outro']],
    [`Look ${picture}`, [`Look ${picture}`]],
    [`![Map](varnel-epub:${'A'.repeat(64)})`, [`![Map](varnel-epub:${'A'.repeat(64)})`]],
    ['', ['Nothing here']],
  ])('show the pictures of %j by themselves', (text, expected) => expect(shown(text)).toEqual(expected))

  it('show each place where it is stored', () => {
    const map = of(`One\n\nIntro\n${picture}\nOutro 😀`)
    // "Outro" begins at 6 + 84 + 1 = 91 within the server's second paragraph.
    const outro = 'Intro\n'.length + picture.length + 1
    const place = (offset: number, protocolIndex = 1) => {
      const { paragraphIndex, charStart } = map.resolveProtocolAnchor({ protocolIndex, offset })
      return [paragraphIndex, charStart]
    }
    expect(place(2)).toEqual([1, 2])
    expect(place(5)).toEqual([1, 5])
    // Offset 20 lies inside the picture, so the place moves on to the text behind it.
    expect(place(20)).toEqual([3, 0])
    // The emoji takes units 6 and 7 of its line. Offset 7 would cut it in half and is moved back
    // to 6; 8 is the end of the line.
    expect(place(outro + 7)).toEqual([3, 6])
    expect(place(outro + 8)).toEqual([3, 8])
    // An offset past the end, or a paragraph that does not exist, leads to the start of the unit.
    expect(place(999)).toEqual([0, 0])
    expect(place(0, 7)).toEqual([0, 0])
    // The 5 comments of server paragraph 1 are counted once, at the last of its three shown parts.
    const counted = map.uiParagraphsWithCommentCounts(new Map([[1, 5], [0, 0]])) // biome-ignore format: short
    expect(counted.map(({ commentCount }) => commentCount)).toEqual([0, 0, 0, 5])
  })

  it('take their notes along', () => {
    const map = of(`One\n\nIntro\n${picture}\nOutro`)
    const start = 'Intro\n'.length + picture.length + 1
    const note = (range: object) => ReaderFootnote({ footnote_no: 1, paragraph_index: 1, body: 'x', ...range })
    // A note with offsets 91 to 94 lands at 0 to 3 of "Outro". One without offsets goes to the
    // last part of its paragraph.
    const moved = map.mapFootnotes([note({ start_offset: start, end_offset: start + 3 }), note({})])
    expect(moved).toMatchObject([
      { paragraphIndex: 3, startOffset: 0, endOffset: 3 },
      { paragraphIndex: 3, startOffset: null },
    ])
  })
})

describe('marks', () => {
  const text = `First words.\n\nBefore the map\n${picture}\nbehind the map.\n\nLast words.`
  // Shown paragraphs 1, 2 and 3 are all server paragraph 1: the text before the picture, the
  // picture, and the text behind it at offset 100.
  const map = of(text)
  const [, second] = map.protocolParagraphs
  const highlightOf = (draft: object) => ReaderHighlight({ highlight_id: 'h', status: 'active', ...draft })
  const select = (paragraphIndex: number, start: number, end: number) => ({ paragraphIndex, start, end })

  it('are stored in the paragraphs of the server, and shown again where they were made', () => {
    // The selection in the middle covers only the picture, so it gives no draft.
    const drafts = highlightDraftsOf(map, [select(1, 0, 6), select(2, 0, 50), select(3, 0, 6)])
    expect(drafts.map(({ selectedText }) => selectedText)).toEqual(['Before', 'behind'])
    const [, behind] = drafts
    expect(behind).toMatchObject({ paragraphIndex: 1, paragraphContentHash: second!.contentHash })
    expect(second!.text.slice(behind!.selectionStartOffset, behind!.selectionEndOffset)).toBe('behind')
    const highlight = highlightOf({
      paragraph_index: 1,
      selection_start_offset: behind!.selectionStartOffset,
      selection_end_offset: behind!.selectionEndOffset,
      selected_text: 'behind',
      paragraph_content_hash: behind!.paragraphContentHash,
    })
    expect(placeHighlight(map, highlight)).toEqual(select(3, 0, 6))
    // A paragraph has come before it.
    expect(placeHighlight(of(`New.\n\n${text}`), highlight)).toEqual(select(4, 0, 6))
    // The status decides alone, even though the words are still there.
    expect(placeHighlight(map, { ...highlight, anchorStatus: 'orphaned' })).toBe(null)
  })

  // No paragraph 9 exists, and the stored text keeps its no-break space, so its hash differs. Only
  // the trimmed text matches, and 0 to 4 becomes 1 to 5 in what is shown.
  it('are found by the hash of what was shown without its blanks', () => {
    const highlight = highlightOf({
      paragraph_index: 9,
      selection_start_offset: 0,
      selection_end_offset: 4,
      selected_text: 'Word',
      paragraph_content_hash: sha256Hex('Word'),
    })
    expect(placeHighlight(of('One\n\n\u00a0Word'), highlight)).toEqual(select(1, 1, 5))
  })

  it('keep a bookmark at its words', () => {
    const place = { paragraphIndex: 3, charStart: 7 }
    const position = bookmarkPositionOf(map, place)!
    expect(position).toMatchObject({ paragraphIndex: 1, textSuffix: 'the map.' })
    expect(resolveBookmarkPosition(map, position)).toEqual(place)
    expect(resolveBookmarkPosition(of(`New.\n\n${text}`), position)).toEqual({ ...place, paragraphIndex: 4 })
    // Both edits change the hashes, which leaves only the words. "behind the map." stands in one
    // shown paragraph, and the 7 characters of the prefix give the place.
    const changed = of(text.replace('First', 'The first').replace('Before', 'Just before'))
    expect(resolveBookmarkPosition(changed, { ...position, textPrefix: 'behind ' })).toEqual(place)
    // "words." ends both the first and the last paragraph, so it settles nothing.
    const nowhere = { ...position, textPrefix: '', textSuffix: 'words.', paragraphContentHash: 'x' }
    expect(resolveBookmarkPosition(map, nowhere)).toEqual({ paragraphIndex: 0, charStart: 0 })
    expect(bookmarkPositionOf(map, { paragraphIndex: 2, charStart: 0 })).toBe(null)
  })

  it('explain passages, but not across a picture', () => {
    const plain = of('One two.\n\nThree.\n\nFour five.')
    const unit = { bookId: 'b', unitId: 'u' }
    const request = explainRequestOf(plain, [select(0, 4, 8), select(1, 0, 6), select(2, 0, 4)], unit)!
    // The start offset counts in the first paragraph and the end offset in the last: "two." starts
    // at 4, "Four" ends at 4.
    expect(request).toMatchObject({ startOffset: 4, endOffset: 4, selectedText: 'two.\nThree.\nFour' })
    expect(request.paragraphs.map(({ paragraphIndex }) => paragraphIndex)).toEqual([0, 1, 2])
    const record = { request_id: 'r', explanation: 'e', paragraph_start: 0, paragraph_end: 2 }
    const records = readerExplainRecords({ items: [{ ...record, start_offset: 4, end_offset: 4 }] })
    // Paragraphs between the first and the last are covered whole, hence 0 to 6 for "Three."
    expect(explainRangesOf(plain, records)).toMatchObject([select(0, 4, 8), select(1, 0, 6), select(2, 0, 4)])
    // Both spans lie in one server paragraph, but the picture between them rules the request out.
    expect(explainRequestOf(map, [select(1, 0, 6), select(3, 0, 6)], unit)).toBe(null)
    // This selects just the full stop, which is not enough for a request.
    expect(explainRequestOf(plain, [select(0, 7, 8)], unit)).toBe(null)
  })

  it('tie a comment to the words that were selected', () => {
    expect(paragraphCommentAnchorOf(map, select(3, 0, 6))).toMatchObject({ paragraphIndex: 1 })
    // An end before the start is raised to the start, so the anchor is empty rather than reversed.
    const backwards = paragraphCommentAnchorOf(map, select(0, 5, 2))!
    expect([backwards.anchorStartOffset, backwards.anchorEndOffset]).toEqual([5, 5])
    expect(paragraphCommentAnchorOf(map, select(2, 0, 1))).toBe(null)
  })
})
