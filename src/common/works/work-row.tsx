import type { ComponentChildren } from 'preact'
import type { ClassificationValue } from '../../api/explore/classification'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { MarkedText } from './marked-text'
import styles from './work-row.module.css'

export interface VarnelWorkRowProps {
  readonly title: string
  readonly author: string
  readonly summary?: string
  /** The language that title and summary are shown in. */
  readonly localeTag?: string | null
  /** The language that the work was written in. */
  readonly sourceLocale?: string | null
  readonly coverUrl?: string | null
  /** Such as the place in a ranking. */
  readonly leading?: ComponentChildren
  /** The same in words, for screen readers. */
  readonly place?: string
  /** What is said of it, such as its mood. */
  readonly tags?: readonly ClassificationValue[]
  /** What the reader looked for: its places stand out. */
  readonly query?: string
  /** What the list is ordered by. */
  readonly metric?: string
  readonly onTap?: () => void
  readonly 'data-key'?: string
}

/** One work in a list: one control, read out as what tells it from the others. */
export function VarnelWorkRow({
  title,
  author,
  summary,
  localeTag,
  tags = [],
  query = '',
  ...props
}: VarnelWorkRowProps) {
  const language = VarnelSupportedLanguage.fromLocale(props.sourceLocale)
  const lang = localeTag ?? undefined
  const spoken = [
    props.place,
    title,
    author,
    props.metric,
    language && VarnelSupportedLanguage.label(language),
    ...tags.map(({ label }) => label),
  ]
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={0.99}
      onTap={props.onTap}
      aria-label={spoken.filter(Boolean).join(' · ')}
      data-key={props['data-key']}
    >
      {props.leading}
      <VarnelBookCover imageUrl={props.coverUrl} title={title} height={72} />
      <span class={styles.words}>
        <span class={styles.title} lang={lang}>
          <MarkedText text={title} query={query} />
        </span>
        <span class={styles.by}>
          <span class={styles.author}>
            <MarkedText text={author} query={query} />
          </span>
          {language && <VarnelLanguageChip language={language} />}
        </span>
        {tags.length > 0 && (
          <span class={styles.tags}>
            {tags.map(({ key, label }) => (
              <VarnelTag key={key} label={label} />
            ))}
          </span>
        )}
        {props.metric && <span class={styles.metric}>{props.metric}</span>}
        {summary && (
          <span class={styles.summary} lang={lang}>
            <MarkedText text={summary} query={query} />
          </span>
        )}
      </span>
    </VarnelPressable>
  )
}
