import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks'
import { onChange } from '../../core/on-change'
import { textScale } from '../../platform/screen'
import { inSpareFrame } from '../../platform/spare-frames'
import { VarnelFormat } from '../../text/format'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelRating } from '../../ui/covers/varnel-rating'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { useWidth } from '../../ui/layout/use-width'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import { VarnelWebDeferredFonts } from '../../ui/type/deferred-fonts'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { fitTitle, type TitleFit, type TitleLines, titleSizes } from './title-fit'
import styles from './work-header.module.css'

/** A work as its header shows it, in the words of the interface. */
export interface VarnelWorkHeaderData {
  readonly title: string
  /** The language that title and subtitle are shown in. */
  readonly titleLocale?: string | null
  readonly author: string
  /** Before the author's name, for a work that somebody else brought here. */
  readonly authorPrefix?: string | null
  readonly authorVerified: boolean
  readonly coverUrl?: string | null
  readonly coverSemanticLabel?: string
  /** The language that the work was written in. */
  readonly sourceLocale?: string | null
  readonly rating?: number | null
  readonly tags: readonly string[]
}

interface VarnelWorkHeaderProps {
  readonly data: VarnelWorkHeaderData
  /** From 0, a line beside a small cover, to 1, everything there is to say. */
  readonly expansion?: number
}

const between = (from: number, to: number, share: number) => from + (to - from) * share
const fullCoverHeight = 150
/** What cover and gap take from the title's width in an expanded header. */
const besideTitle = (fullCoverHeight * 5) / 7 + 24

/** Titles are measured once for each width: cards come and go while a reader swipes. */
const knownFits = new Map<string, TitleFit>()

/** Changes whenever a title may have become wider or narrower: once it has all its letters, others change nothing. */
function stageOf(title: string): string {
  const hasLetters = document.fonts.check(`16px ${VarnelTypographyState.serifFamily.peek()}`, title)
  // Faces that are made known later may have more of them.
  return `${document.fonts.size} ${hasLetters || VarnelWebDeferredFonts.arrivals.peek()}`
}

/** Not higher for anything that comes late: tags that don't fit beside each other are left out. */
export function VarnelWorkHeader({ data, expansion = 1 }: VarnelWorkHeaderProps) {
  const header = useRef<HTMLElement>(null)
  const title = useRef<HTMLHeadingElement>(null)
  const width = useWidth(header)
  const [fit, setFit] = useState<TitleFit>({ fontSize: 24, maxLines: 3 })
  const isFolded = expansion === 0
  // No more of it could be seen, and measuring takes its time.
  const shownTitle = data.title.trimEnd().slice(0, 200)
  useLayoutEffect(() => {
    if (width === 0 || isFolded) return
    const fitTo = (stage: string) => {
      const key = JSON.stringify([shownTitle, data.titleLocale, width, textScale.value, stage])
      const known = knownFits.get(key) ?? fitOf(title.current!, Math.max(1, width - besideTitle))
      knownFits.set(key, known)
      setFit(known)
    }
    let stage = stageOf(shownTitle)
    fitTo(stage)
    // Only a title that lacked letters is measured again, and not in the moment in which all texts hear of them.
    let callOff = () => {}
    const stop = onChange(
      () => VarnelWebDeferredFonts.arrivals.value,
      () => {
        if (stage === stageOf(shownTitle)) return
        stage = stageOf(shownTitle)
        callOff()
        callOff = inSpareFrame(() => fitTo(stage))
      },
    )
    return () => {
      stop()
      callOff()
    }
  }, [shownTitle, data.titleLocale, width, textScale.value, isFolded])

  const isExpanded = expansion >= 0.5
  const height = between(60, fullCoverHeight, expansion)
  const look = {
    gap: `${between(16, 24, expansion)}px`,
    '--title-size': between(20, fit.fontSize, expansion),
    '--lines': isExpanded ? fit.maxLines : 1,
  }
  return (
    <header ref={header} class={styles.header} style={look}>
      <div role="img" aria-label={data.coverSemanticLabel} aria-hidden={data.coverSemanticLabel ? undefined : 'true'}>
        <VarnelBookCover imageUrl={data.coverUrl} title={data.title} height={height} />
      </div>
      <div class={styles.words} style={{ 'min-height': `${height}px`, opacity: Math.abs(expansion - 0.5) * 10 }}>
        <h2 ref={title} id={useContext(SheetTitleId)} class={styles.title} lang={data.titleLocale ?? undefined}>
          {shownTitle}
        </h2>
        {isExpanded ? <Expanded data={data} /> : <Compact data={data} />}
      </div>
    </header>
  )
}

const Compact = ({ data }: { readonly data: VarnelWorkHeaderData }) => (
  <div class={`${styles.facts} ${styles.oneLine}`}>
    <Author data={data} />
    <Tags data={data} />
  </div>
)

/** Beside words of its own, an author's name would leave no room for the rating. */
function Expanded({ data }: { readonly data: VarnelWorkHeaderData }) {
  const isRatingBelow = Boolean(data.authorPrefix)
  return (
    <>
      <div class={styles.facts}>
        <Author data={isRatingBelow ? { ...data, rating: null } : data} />
      </div>
      <div class={`${styles.facts} ${styles.oneLine}`}>
        {isRatingBelow && <Rating data={data} />}
        <Tags data={data} />
      </div>
    </>
  )
}

const Rating = ({ data: { rating } }: { readonly data: VarnelWorkHeaderData }) =>
  rating != null && <VarnelRating label={VarnelFormat.decimal(rating)} size={14} font="700 var(--ui-text5)" />

const Author = ({ data }: { readonly data: VarnelWorkHeaderData }) => (
  <>
    {data.authorPrefix && <span class={styles.prefix}>{data.authorPrefix}</span>}
    <span class={styles.author}>
      <bdi>{data.author}</bdi>
      {data.authorVerified && <VarnelIcon name="verified" state="active" size={12} />}
    </span>
    <Rating data={data} />
  </>
)

function Tags({ data: { sourceLocale, tags } }: { readonly data: VarnelWorkHeaderData }) {
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  return (
    <>
      {language && <VarnelLanguageChip language={language} />}
      {tags.map((tag) => (
        <VarnelTag key={tag} label={tag} />
      ))}
    </>
  )
}

/** Lays copies of the title out as wide as it is in an expanded header, so that its lines stay while that unfolds. */
function fitOf(title: HTMLElement, width: number): TitleFit {
  const copyIn = (size: number) => {
    const copy = title.cloneNode(true) as HTMLElement
    copy.removeAttribute('id')
    copy.classList.add(styles.measured!)
    copy.style.width = `${width}px`
    copy.style.setProperty('--title-size', String(size))
    return copy
  }
  // The usual sizes together: the browser then lays them out at once.
  const copies = new Map(titleSizes.map((size) => [size, copyIn(size)]))
  title.after(...copies.values())
  const fit = fitTitle(width, (size) => {
    const copy = copies.get(size) ?? copyIn(size)
    if (!copies.has(size)) title.after(copy)
    copies.set(size, copy)
    return linesOf(copy)
  })
  for (const copy of copies.values()) copy.remove()
  return fit
}

function linesOf(title: HTMLElement): TitleLines {
  const letters = title.firstChild
  if (!(letters instanceof Text)) return { count: 0, last: '', lastIsMeant: false, tailWidth: 0, widestWord: 0 }
  const range = document.createRange()
  range.selectNodeContents(title)
  // A line that runs in two directions has several boxes.
  const widths = new Map<number, number>()
  for (const { top, width } of range.getClientRects()) widths.set(top, (widths.get(top) ?? 0) + width)
  const lastTop = Math.max(...widths.keys())
  let start = letters.length
  while (start > 0) {
    range.setStart(letters, start - 1)
    range.setEnd(letters, start)
    if ([...range.getClientRects()].some(({ top }) => top < lastTop)) break
    start--
  }
  return {
    count: widths.size,
    last: letters.data.slice(start),
    lastIsMeant: /[\n\r]/.test(letters.data[start - 1] ?? ''),
    tailWidth: [...widths.values()].slice(-2).reduce((sum, width) => sum + width, 0),
    widestWord: title.scrollWidth > title.clientWidth ? title.scrollWidth : 0,
  }
}
