import { signal } from '@preact/signals'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { BookTagAxis } from '../../core/book-tags'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

export interface BookTagEntry {
  readonly axis: BookTagAxis
  readonly key: string
  readonly label: string
}

const axes: readonly BookTagAxis[] = ['form', 'content', 'domain']

export const BookTagLabels = {
  /** What is chosen, by axis. */
  entries: (selection: BookTagSelection, text: VarnelBookTagText): readonly BookTagEntry[] =>
    axes.flatMap((axis) =>
      BookTagSelection.keysOf(selection, axis).map((key) => ({ axis, key, label: text.label(axis, key) })),
    ),

  /** All of it in one line; null when nothing is chosen. */
  title: (selection: BookTagSelection, text: VarnelBookTagText): string | null =>
    BookTagLabels.entries(selection, text)
      .map(({ label }) => label)
      .join(' · ') || null,
}

/** Whether pages offer to filter by tags. False from the first time on that the server ignored them. */
export const bookTagsAvailable = signal(true)

/** For the page whose tags were ignored (`BookTagsIgnored`): it goes on without them, and so do all others. */
export function giveUpBookTags(): void {
  bookTagsAvailable.value = false
  VarnelToast.show(textNow(VarnelBookTagText).unsupported)
}
