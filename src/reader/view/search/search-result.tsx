import type { ReaderWorkContentSearchItem } from '../../../api/works/reader-work-api'
import { splitChapterTitle } from '../../../text/chapter-title'
import { VarnelReaderSearchText } from '../../../text/groups/reader/search-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import type { TextDirection } from '../../look/text-style'
import { alignUtf16Offset } from '../../session/reader-place'
import styles from './search-sheet.module.css'

interface ReaderSearchResultProps {
  readonly found: ReaderWorkContentSearchItem
  /** 0 for a chapter that isn't counted. */
  readonly chapterNumber: number
  readonly direction: TextDirection | undefined
  readonly onTap: () => void
}

/** One place where the words stand, among its neighbours. */
export function ReaderSearchResult({ found, chapterNumber, direction, onTap }: ReaderSearchResultProps) {
  const text = useText(VarnelReaderSearchText)
  const { chapterId, chapterTitle: title, paragraphIndex, charOffset, snippet, snippetMatchStart } = found
  const { rest } = splitChapterTitle(title)
  const start = alignUtf16Offset(snippet, snippetMatchStart)
  const end = Math.max(start, alignUtf16Offset(snippet, snippetMatchStart + found.snippetMatchLength))
  return (
    <VarnelPressable
      class={styles.result}
      pressedScale={1}
      onTap={onTap}
      data-key={`reader-search-item-${chapterId}-${paragraphIndex}-${charOffset}`}
    >
      <span class={styles.place}>
        <span class={styles.chapter} dir={direction}>
          {chapterNumber < 1 || !rest ? title : text.chapterTitle({ chapter: chapterNumber, title: rest })}
        </span>
        {paragraphIndex < 0 && <span class={styles.tag}>{text.titleMatchTag}</span>}
      </span>
      <span class={styles.snippet} dir={direction}>
        {snippet.slice(0, start)}
        {start < end && <mark class={styles.match}>{snippet.slice(start, end)}</mark>}
        {snippet.slice(end)}
      </span>
    </VarnelPressable>
  )
}
