import { useContext, useRef } from 'preact/hooks'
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
import { titleFitIn, useTitleFit } from './use-title-fit'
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
  /** Where others like it have been drawn, this one needn't be measured first. */
  readonly expectedWidth?: number
}

const between = (from: number, to: number, share: number) => from + (to - from) * share
const fullCoverHeight = 150
/** What cover and gap take from the title's width in an expanded header. */
const besideTitle = (fullCoverHeight * 5) / 7 + 24

const titleRoomIn = (width: number) => Math.max(0, width - besideTitle)
/** No more of a title could be seen, and measuring takes its time. */
const shownTitleOf = (title: string) => title.trimEnd().slice(0, 200)

/** Fetches the letters of a title, and measures it for a header of some width that will soon be drawn. */
export async function prepareWorkHeader(title: string, titleLocale: string | null | undefined, width: number) {
  const shownTitle = shownTitleOf(title)
  await VarnelWebDeferredFonts.ensureForLocaleTag(VarnelTypographyState.locale.peek().tag, shownTitle)
  inSpareFrame(() => titleFitIn(titleRoomIn(width), shownTitle, titleLocale))
}

/** Not higher for anything that comes late: tags that don't fit beside each other are left out. */
export function VarnelWorkHeader({ data, expansion = 1, expectedWidth }: VarnelWorkHeaderProps) {
  const header = useRef<HTMLElement>(null)
  const width = useWidth(header, expectedWidth)
  const title = shownTitleOf(data.title)
  const fit = useTitleFit(expansion === 0 ? 0 : titleRoomIn(width), title, data.titleLocale)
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
        <h2 id={useContext(SheetTitleId)} class={styles.title} lang={data.titleLocale ?? undefined}>
          {title}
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
