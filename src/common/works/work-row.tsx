import type { ComponentChildren } from 'preact'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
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
  /** What the list is ordered by. */
  readonly metric?: string
  readonly onTap?: () => void
  readonly 'data-key'?: string
}

/** One work in a list: one control, read out as title and author. */
export function VarnelWorkRow({ title, author, summary, localeTag, ...props }: VarnelWorkRowProps) {
  const language = VarnelSupportedLanguage.fromLocale(props.sourceLocale)
  const shownIn = { lang: localeTag ?? undefined, dir: 'auto' } as const
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={0.99}
      onTap={props.onTap}
      aria-label={`${title} ${author}`}
      data-key={props['data-key']}
    >
      {props.leading}
      <VarnelBookCover imageUrl={props.coverUrl} title={title} height={72} />
      <span class={styles.words}>
        <span class={styles.head}>
          <span class={styles.title} {...shownIn}>
            {title}
          </span>
          {language && <VarnelLanguageChip language={language} />}
        </span>
        <span class={styles.author}>{author}</span>
        {props.metric && <span class={styles.metric}>{props.metric}</span>}
        {summary && (
          <span class={styles.summary} {...shownIn}>
            {summary}
          </span>
        )}
      </span>
    </VarnelPressable>
  )
}
