import { expect, it } from 'vitest'
import { ReaderChapterResponse } from '../../src/api/reader/chapter/chapter-response'
import { ReaderHighlight } from '../../src/api/reader/highlight'
import { createLocalServer } from '../local-server'
import { chapterAnswer } from './chapter'
import { richChapters } from './chapters'
import { lampRiverHighlights } from './highlights'

it.each(richChapters)('$work reaches the reader with everything that was written', (written) => {
  const answer = chapterAnswer(written, 'https://api.example')
  const chapter = ReaderChapterResponse(JSON.parse(JSON.stringify(answer)))
  expect(chapter.isReadable).toBe(true)
  expect(chapter.paragraphs.map(({ inlineStyles }) => inlineStyles.length)).toEqual(
    answer.paragraphs.map(({ inline_styles }) => inline_styles.length),
  )
  expect([chapter.inlineAnnotations, chapter.termMarks, chapter.footnotes].map((marks) => marks.length)).toEqual(
    [answer.inline_annotations, answer.term_marks, answer.footnotes].map((marks) => marks.length),
  )
  const images = chapter.paragraphs.flatMap((it) => [it.illustration, ...it.mediaRuns.map((run) => run.image)])
  expect(images.filter((image) => image && !(image.url && image.width && image.height))).toEqual([])
})

it('marks the words that the highlights name', () => {
  const { paragraphs } = chapterAnswer(richChapters[0]!, 'https://api.example')
  for (const highlight of lampRiverHighlights().map(ReaderHighlight)) {
    const { body } = paragraphs[highlight.paragraphIndex]!
    expect(body.slice(highlight.selectionStartOffset, highlight.selectionEndOffset)).toBe(highlight.selectedText)
  }
})

it('is read through the server, pictures and all', async () => {
  const { fetch } = createLocalServer()
  const address = 'https://api.example/api/v1/reader/chapters/lamp-river-1'
  const chapter = ReaderChapterResponse(await (await fetch(new Request(address))).json())
  const picture = await fetch(new Request(chapter.headerImageUrl!))
  expect(picture.headers.get('content-type')).toBe('image/svg+xml')
  expect(await picture.text()).toMatch(/^<svg/)
})
