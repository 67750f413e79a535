import type { ComponentChildren } from 'preact'
import { VarnelReaderSettingsText } from '../../../text/groups/reader/settings-text'
import { useText } from '../../../text/use-text'
import type { ReaderTextPage } from '../values/text-page'
import type { ReaderPageNumber } from './page-number'
import styles from './paged-slot.module.css'

interface ReaderPagedSlotProps {
  readonly page: ReaderTextPage
  readonly previous: ReaderPageNumber | null
  readonly next: ReaderPageNumber | null
  readonly onPreviousPage: () => void
  readonly onNextPage: () => void
  readonly children: ComponentChildren
}

/** A page as tall as the screen. */
export const ReaderPagedSlot = (props: ReaderPagedSlotProps) => (
  <div class={styles.page}>
    <div class={styles.text} style={{ width: `${props.page.layoutSpec.width}px` }}>
      <Step to={props.previous} onGo={props.onPreviousPage} />
      {props.children}
      <Step to={props.next} onGo={props.onNextPage} />
    </div>
  </div>
)

function Step({ to, onGo }: { readonly to: ReaderPageNumber | null; readonly onGo: () => void }) {
  const text = useText(VarnelReaderSettingsText)
  return (
    to && (
      <button type="button" class={styles.step} tabIndex={-1} onClick={onGo}>
        {text.chapterPage(to)}
      </button>
    )
  )
}
