import { VarnelReaderDirectoryText } from '../../../text/groups/reader/directory-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import styles from './directory-row.module.css'
import { isDirectoryGroup, type ReaderDirectoryRow } from './directory-rows'

interface DirectoryRowProps {
  readonly row: ReaderDirectoryRow
  /** It is being read. */
  readonly isCurrent: boolean
  readonly isMuted: boolean
  readonly onSelect: (id: string) => void
}

/** A chapter, a part of one, or the heading of a volume. */
export function DirectoryRow({ row, isCurrent, isMuted, onSelect }: DirectoryRowProps) {
  const text = useText(VarnelReaderDirectoryText)
  const key = `reader-directory-entry-${row.id}`
  if (isDirectoryGroup(row)) {
    return (
      <VarnelPressable class={styles.group} pressedScale={1} onTap={() => onSelect(row.firstId)} data-key={key}>
        <span class={styles.title}>{row.groupTitle}</span>
      </VarnelPressable>
    )
  }
  const { number, readingMinutes, detail, isLocked } = row
  const meta = [detail, readingMinutes && text.readingMinutes({ minutes: readingMinutes }), isLocked && text.locked]
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={1}
      onTap={() => onSelect(row.id)}
      aria-current={isCurrent || undefined}
      data-muted={isMuted}
      data-key={key}
    >
      <span class={styles.number}>{row.parentId === null && number > 0 ? String(number).padStart(2, '0') : ''}</span>
      <span
        class={styles.title}
        style={{ 'margin-inline-start': `${(row.depth + 1) * 12}px` }}
        lang={row.locale ?? undefined}
        dir={VarnelTypographyLocale.directionOfTag(row.locale)}
      >
        {row.title}
      </span>
      <span class={styles.meta}>{meta.filter(Boolean).join(' · ')}</span>
    </VarnelPressable>
  )
}
