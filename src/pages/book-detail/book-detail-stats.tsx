import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { PageProps } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelStatsCard } from '../../ui/layout/varnel-stats-card'
import type { BookDetailController } from './book-detail-controller'
import { Section } from './section'

interface BookDetailStatsProps extends PageProps<BookDetailController> {
  readonly work: ReaderWorkDetailResponse
}

/** How many have read, kept and discussed the work. */
export function BookDetailStats({ controller, work }: BookDetailStatsProps) {
  const text = useText(VarnelHomeBookDetailText)
  const items = [
    { label: text.readStatLabel, value: VarnelFormat.count(work.stats.readCount) },
    { label: text.bookshelfStatLabel, value: VarnelFormat.count(controller.bookshelfCount.value) },
    { label: text.commentStatLabel, value: VarnelFormat.count(controller.commentCount.value) },
  ]
  return (
    <Section title={text.readingInfoTitle}>
      <VarnelStatsCard items={items} />
    </Section>
  )
}
