import type { ComponentChildren } from 'preact'
import { VarnelTypographyState } from '../../../ui/type/typography-state'
import { ReaderChapterEndMark } from '../page/chapter-end-mark'
import { measureReaderChapterEndMarkHeight } from '../page/chapter-heading-height'
import type { ReaderTextPage } from '../values/text-page'
import styles from './reader-body.module.css'

interface ReaderPageEndProps {
  readonly page: ReaderTextPage
  readonly footer?: (page: ReaderTextPage) => ComponentChildren
}

/** What stands below a chapter's last words: something of the owner's, for which room was kept, or a mark where it fits. */
export function ReaderPageEnd({ page, footer }: ReaderPageEndProps) {
  if (!page.isChapterEnd) return null
  const own = footer?.(page)
  if (own) {
    return (
      <div class={styles.end} dir={VarnelTypographyState.locale.value.direction}>
        {own}
      </div>
    )
  }
  const { layoutSpec, remainingHeight } = page
  if (remainingHeight < measureReaderChapterEndMarkHeight(layoutSpec.textScale)) return null
  return (
    <div class={styles.end}>
      <ReaderChapterEndMark spec={layoutSpec} />
    </div>
  )
}
