import type { AuthorWork } from '../../api/publishing/author-work'
import { VarnelFormat } from '../../text/format'
import { VarnelFormatText } from '../../text/format-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelExploreRankingsPageText } from '../../text/groups/explore/explore-rankings-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import styles from './author-work-row.module.css'

/** How long the work is, in what language, when it changed and how many read it. */
function useFacts({ chapterCount, sourceLocale, updatedAt, isPublished, readerCount }: AuthorWork): string {
  const text = useText(VarnelCreateCenterPageText)
  const { metricReaders } = useText(VarnelExploreRankingsPageText)
  const { listSeparator } = useText(VarnelFormatText)
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  const facts = text.workMeta(
    text.chapters(chapterCount),
    language ? VarnelSupportedLanguage.label(language) : '',
    updatedAt ? VarnelFormat.relativeTime(updatedAt) : '',
  )
  return isPublished && readerCount !== null ? `${facts}${listSeparator}${metricReaders(readerCount)}` : facts
}

interface AuthorWorkRowProps {
  readonly work: AuthorWork
  readonly onTap: () => void
  /** In place of the usual facts. */
  readonly facts?: string
  readonly 'data-key'?: string
}

/** One of the author's own works. */
export function AuthorWorkRow({ work, onTap, facts, ...rest }: AuthorWorkRowProps) {
  const text = useText(VarnelCreateCenterPageText)
  const usual = useFacts(work)
  const meta = facts ?? usual
  const status = text.statusLabel(work.standing) ?? ''
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={0.99}
      onTap={onTap}
      aria-label={text.workSemanticLabel({ title: work.title, status, meta })}
      data-key={rest['data-key']}
    >
      <VarnelBookCover width={48} />
      <span class={styles.words}>
        <span class={styles.head}>
          <span class={styles.title} dir="auto">
            {work.title}
          </span>
          {status && <VarnelTag label={status} muted />}
        </span>
        <span class={styles.meta}>{meta}</span>
      </span>
      <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
    </VarnelPressable>
  )
}
