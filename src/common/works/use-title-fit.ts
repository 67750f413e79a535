import { useLayoutEffect, useMemo, useReducer } from 'preact/hooks'
import { onChange } from '../../core/on-change'
import { textScale } from '../../platform/screen'
import { inSpareFrame } from '../../platform/spare-frames'
import { measuringHost } from '../../ui/layout/measuring-host'
import { VarnelWebDeferredFonts } from '../../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { fitTitle, type TitleFit, type TitleLines, titleSizes } from './title-fit'
import styles from './work-header.module.css'

/** Titles are measured once for each width: cards come and go while a reader swipes. */
const known = new Map<string, TitleFit>()

/** The size of letters that all titles are measured in. The first use of a letter in another size takes the browser long. */
const measuredSize = 24

function stageOf(title: string): string {
  const { serifFamily, locale } = VarnelTypographyState
  return VarnelWebDeferredFonts.lettersOf(
    { fontFamily: serifFamily.peek(), fontWeight: 700, locale: locale.peek().locale },
    title,
  )
}

/** Until the room is known. */
const guess: TitleFit = { fontSize: measuredSize, maxLines: 3 }

/** How large a title is shown in a room of some width. Measured apart, so that nothing on the page is laid out for it. */
export function titleFitIn(width: number, title: string, locale?: string | null, stage = stageOf(title)): TitleFit {
  if (width <= 0) return guess
  const key = JSON.stringify([title, locale, width, textScale.peek(), stage])
  const fit = known.get(key) ?? measure(width, title, locale)
  known.set(key, fit)
  return fit
}

export function useTitleFit(width: number, title: string, locale?: string | null): TitleFit {
  const [count, lookAgain] = useReducer((count: number) => count + 1, 0)
  const stage = useMemo(() => stageOf(title), [title, count])
  // Only a title that lacked letters is measured again, and not in the moment in which all texts hear of them.
  useLayoutEffect(() => {
    let callOff = () => {}
    const stop = onChange(
      () => VarnelWebDeferredFonts.arrivals.value,
      () => {
        callOff()
        if (stage !== stageOf(title)) callOff = inSpareFrame(() => lookAgain(0))
      },
    )
    return () => {
      stop()
      callOff()
    }
  }, [title, stage])
  textScale.value
  return titleFitIn(width, title, locale, stage)
}

function measure(width: number, title: string, locale?: string | null): TitleFit {
  const header = document.createElement('div')
  header.className = styles.header!
  measuringHost().append(header)
  const copies = new Map<number, HTMLElement>()
  // Smaller letters in the same room are the same letters in a larger one.
  const copyFor = (size: number) => {
    const copy = document.createElement('div')
    copy.className = `${styles.title} ${styles.measured}`
    if (locale) copy.lang = locale
    copy.style.width = `${(width * measuredSize) / size}px`
    copy.style.setProperty('--title-size', String(measuredSize))
    copy.append(title)
    header.append(copy)
    copies.set(size, copy)
    return copy
  }
  // The usual sizes together: the browser then lays them out at once.
  for (const size of titleSizes) copyFor(size)
  try {
    return fitTitle(width, (size) => linesOf(copies.get(size) ?? copyFor(size), size / measuredSize))
  } finally {
    header.remove()
  }
}

function linesOf(title: HTMLElement, scale: number): TitleLines {
  const letters = title.firstChild
  if (!(letters instanceof Text)) return { count: 0, last: '', lastIsMeant: false, tailWidth: 0, widestWord: 0 }
  const range = document.createRange()
  range.selectNodeContents(title)
  // A line that runs in two directions has several boxes.
  const lines = new Map<number, number>()
  for (const { top, width } of range.getClientRects()) lines.set(top, (lines.get(top) ?? 0) + scale * width)
  const lastTop = Math.max(...lines.keys())
  let start = letters.length
  while (start > 0) {
    range.setStart(letters, start - 1)
    range.setEnd(letters, start)
    if ([...range.getClientRects()].some(({ top }) => top < lastTop)) break
    start--
  }
  const widths = [...lines.values()]
  return {
    count: lines.size,
    last: letters.data.slice(start),
    lastIsMeant: /[\n\r]/.test(letters.data[start - 1] ?? ''),
    tailWidth: widths.slice(-2).reduce((sum, width) => sum + width, 0),
    // Only a word that can't be broken is wider than its room; less than this is how widths are rounded.
    widestWord: Math.max(...widths) - 0.2,
  }
}
