import '../../src/ui/type/typography.css'
import { browserTextLayout } from '../../src/reader/engine/layout/browser-text-layout'
import { ReaderReadingOptions } from '../../src/reader/look/reading-options'
import { readerTextStyle } from '../../src/reader/look/reading-text-style'
import { VarnelWebDeferredFonts } from '../../src/ui/type/deferred-fonts'
import { chinese, english, type Prose, proseParagraphs } from './prose'

interface Result {
  readonly name: string
  readonly value: number
  readonly limit: number
  readonly unit: string
}

const time = (run: () => void) => {
  const start = performance.now()
  run()
  return performance.now() - start
}
const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!

const host = document.createElement('div')
host.setAttribute('style', 'position:fixed;inset:0;contain:strict;visibility:hidden')

/** The browser's own work for the text, with nothing read back. */
function browserAlone(texts: readonly string[], css: string) {
  const paragraphs = texts.map((text) => {
    const paragraph = document.createElement('p')
    paragraph.setAttribute('style', css)
    paragraph.textContent = text
    return paragraph
  })
  host.append(...paragraphs)
  void paragraphs.at(-1)?.offsetHeight
}

async function measure(prose: Prose, characters: number): Promise<readonly Result[]> {
  const texts = proseParagraphs(prose, characters)
  await VarnelWebDeferredFonts.ensureForLocaleTag(prose.tag, texts.join(''))
  const style = readerTextStyle(ReaderReadingOptions.defaults, prose.tag)
  const css = `margin:0;width:350px;font:400 16px/${style.lineHeight} ${style.fontFamily}`
  const ratios = Array.from({ length: 9 }, () => {
    const alone = time(() => browserAlone(texts, css))
    host.replaceChildren()
    const ours = time(() => {
      const batch = browserTextLayout.layOut(
        texts.map((text) => ({
          pieces: [{ text }],
          style,
          direction: 'ltr',
          align: 'start',
          width: 350,
          textScale: 1,
        })),
      )
      for (const text of batch.texts) void text.lines
      batch.release()
    })
    return ours / alone
  })
  return [{ name: `lines ${prose.tag} ${characters}`, value: median(ratios), limit: 1.5, unit: '' }]
}

async function bench(): Promise<readonly Result[]> {
  document.body.append(host)
  const results: Result[] = []
  for (const prose of [chinese, english]) {
    for (const characters of [10_000, 100_000]) results.push(...(await measure(prose, characters)))
  }
  return results
}

Object.assign(window, { bench })
