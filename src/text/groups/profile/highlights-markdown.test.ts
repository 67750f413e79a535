import { beforeEach, expect, it } from 'vitest'
import { provideTexts } from '../../provide-texts'
import { textNow } from '../../use-text'
import { PersonalLibraryText } from '../own-books/personal-library-text'
import { highlightsMarkdown } from './highlights-markdown'
import { highlightSource, personalHighlightSource, VarnelNotesHighlightsPageText } from './notes-highlights-text'

beforeEach(() => provideTexts('en'))

const highlight = {
  workId: 'w1',
  workTitle: ' Night Rain ',
  chapterTitle: '',
  chapterNo: 3,
  selectedText: 'It rained.\n\nAll night.',
  noteBody: '  ',
  personalBookId: '',
}

it('writes every highlight under its book and chapter', () => {
  const markdown = highlightsMarkdown(textNow(VarnelNotesHighlightsPageText), [
    highlight,
    { ...highlight, chapterTitle: 'The Ferry', selectedText: 'A lamp.', noteBody: ' Whose lamp? ' },
    { ...highlight, workTitle: '', personalBookId: 'p1', chapterNo: 0, selectedText: 'Mine.' },
    { ...highlight, workTitle: ' ', chapterNo: 0, selectedText: 'Back again.' },
  ])
  expect(markdown).toBe(`# My highlights and notes

## Night Rain

### Chapter 3

> It rained.
> 
> All night.

### The Ferry

> A lamp.

Note: Whose lamp?

## A book from my library

> Mine.

## w1

> Back again.
`)
})

it('says that there are more than it holds', () => {
  const markdown = highlightsMarkdown(textNow(VarnelNotesHighlightsPageText), [highlight], { isCut: true })
  expect(markdown).toContain('\nOnly your latest 1 are in here\n')
})

it.each([
  [{}, 'Night Rain, chapter 3', 'My library · Night Rain · Chapter 3'],
  [{ chapterTitle: 'The Ferry' }, 'Night Rain, chapter 3: The Ferry', 'My library · Night Rain · The Ferry'],
  [{ chapterTitle: '第三章 渡船' }, 'Night Rain, chapter 3: 渡船', 'My library · Night Rain · 第三章 渡船'],
  [{ chapterNo: 0 }, 'Night Rain', 'My library · Night Rain'],
  [{ workTitle: '  ' }, '', 'A book from my library'],
])('says where %o stands', (change, inWork, inOwnBook) => {
  const text = textNow(VarnelNotesHighlightsPageText)
  const place = { ...highlight, workTitle: 'Night Rain', ...change }
  expect(highlightSource(text, place)).toBe(inWork)
  expect(personalHighlightSource(text, textNow(PersonalLibraryText), place)).toBe(inOwnBook)
})
