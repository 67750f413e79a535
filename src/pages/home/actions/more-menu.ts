/*
 * Shows a sheet of options for one feed item and carries out the choice. A work and a booklist are
 * first brought to the same id, title and target, so that nothing after that has to tell them
 * apart.
 */
import { openSafetyCallback } from '../../../common/safety/open-safety'
import { VarnelFormat } from '../../../text/format'
import { SafetyText } from '../../../text/groups/account/safety-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import type { FeedBooklistItem, FeedWorkItem } from '../feed/feed-item'
import type { Dismissing } from './dismissing'

/** What else can be done with a work or booklist in the feed: hide it, or report it. */
export async function openMoreMenu(item: FeedWorkItem | FeedBooklistItem, dismissing: Dismissing): Promise<void> {
  const { kind, key } = item
  const { id, title, target } =
    item.kind === 'work'
      ? {
          id: item.feedWork.work.workId,
          title: VarnelFormat.bareTitle(item.feedWork.work.title),
          target: 'work' as const,
        }
      : { id: item.booklist.collectionId, title: item.booklist.title, target: 'collection' as const }
  // Asked for before the sheet opens, because the answer decides whether there is a report row:
  // without a callback the sheet holds the dismiss row alone.
  const report = openSafetyCallback(target, id)
  const dismiss = { value: 'dismiss', label: textNow(VarnelHomeTrialText).dismissAction } as const
  const options = report ? [dismiss, { value: 'report', label: textNow(SafetyText).report } as const] : [dismiss]
  const choice = await VarnelSheet.options<'dismiss' | 'report'>({ title, options, selected: null })
  // A sheet that ends with neither value passes both tests by, and the item stays as it was.
  if (choice === 'dismiss') dismissing.dismiss({ kind, id, key })
  if (choice === 'report') report?.()
}
