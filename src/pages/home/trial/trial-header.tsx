import type { ReaderWorkCardResponse } from '../../../api/works/reader-work'
import { Seen } from '../../../common/works/seen'
import { readerTrialBoundaryLabel } from '../../../common/works/trial-boundary-label'
import { VarnelWorkHeader, type VarnelWorkHeaderData } from '../../../common/works/work-header'
import { VarnelFormat } from '../../../text/format'
import { VarnelHomeBookDetailText } from '../../../text/groups/home/home-book-detail-text'
import { VarnelHomeTrialText } from '../../../text/groups/home/home-trial-text'
import { VarnelReaderText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { useLongPress } from '../../../ui/controls/use-long-press'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { Later } from '../../../ui/layout/later'
import type { FeedWorkItem } from '../feed/feed-item'
import type { HomeController } from '../home-controller'
import type { HomeTrial } from './home-trial'
import styles from './trial-header.module.css'

interface TrialHeaderProps {
  readonly item: FeedWorkItem
  readonly trial: HomeTrial
  readonly controller: HomeController
}

function headerDataOf(work: ReaderWorkCardResponse): VarnelWorkHeaderData {
  const { serializationStatus } = work
  const status = serializationStatus && useText(VarnelHomeBookDetailText).serializationStatus(serializationStatus)
  const boundary = readerTrialBoundaryLabel(useText(VarnelReaderText), work.accessStatus, work.trialBoundary)
  return {
    title: VarnelFormat.bareTitle(work.title),
    titleLocale: work.metadataLocale,
    author: work.author,
    authorVerified: true,
    coverUrl: work.coverUrl,
    sourceLocale: work.sourceLocale,
    rating: work.ratingAverage,
    tags: [work.taxonomyLabels[0], status, boundary].flatMap((label) => label || []),
  }
}

/** Which work this is: all of it on the first page, a line beside a small cover on the others. */
export function TrialHeader({ item, trial, controller }: TrialHeaderProps) {
  const { work } = item.feedWork
  const text = useText(VarnelHomeBookDetailText)
  const data = headerDataOf(work)
  const { inset, summaryLines } = trial.header.room.value
  const width = controller.trials.textRoom?.width
  const { moreActionsSemanticLabel } = useText(VarnelHomeTrialText)
  const openMore = () => controller.act((actions) => actions.openMore(item))
  const press = useLongPress(openMore)
  const quote = work.endorsementQuote?.trim()
  const isOnFirstPage = trial.pages.pager.index.value === 0
  const { attribution } = item
  return (
    <div class={styles.place}>
      <Seen
        of={isOnFirstPage && attribution ? `${attribution.requestId} ${work.workId}` : null}
        onSeen={() => controller.reportSeen(item)}
      >
        <div {...press}>
          <VarnelPressable
            class={styles.header}
            style={{ '--inset': `${inset}px` }}
            pressedScale={0.99}
            onTap={() => controller.act(({ openDetail }) => openDetail(item))}
            aria-label={`${data.title} ${data.author}`}
            data-key="home-trial-header"
          >
            <div class={styles.folded} data-unfolds>
              <Later isSeen={inset === 0 || !isOnFirstPage}>
                <VarnelWorkHeader data={data} expansion={0} expectedWidth={width} />
              </Later>
            </div>
            {inset > 0 && (
              <div class={styles.unfolded} data-unfolds>
                <div class={styles.head}>
                  <VarnelWorkHeader data={data} expectedWidth={width} />
                </div>
                {summaryLines > 0 && (
                  <p
                    class={styles.summary}
                    data-unfolds
                    style={{ '--lines': summaryLines }}
                    lang={work.metadataLocale ?? undefined}
                    dir="auto"
                  >
                    {work.summary.trim()}
                  </p>
                )}
                <p class={styles.foot} data-unfolds>
                  <span class={quote ? styles.quote : styles.reason} dir="auto">
                    {quote ? `“${quote}”` : work.reasonText}
                  </span>
                  <span class={styles.entry}>
                    {text.entry}
                    <VarnelIcon name="chevronRight" size={12} color="currentColor" />
                  </span>
                </p>
              </div>
            )}
          </VarnelPressable>
        </div>
      </Seen>
      {/* For whoever can't hold the header down. */}
      <VarnelPressable class={styles.more} onTap={openMore} data-key="home-trial-more">
        {moreActionsSemanticLabel({ title: data.title })}
      </VarnelPressable>
    </div>
  )
}
