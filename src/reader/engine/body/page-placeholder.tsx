import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { readerMarginWidths } from '../../look/reading-options'
import { readerTextVerticalPadding } from './body-metrics'
import skeleton from './page-skeleton.module.css'
import type { ReaderBodyProps } from './reader-body'

export interface PlaceholderProps {
  readonly body: Pick<ReaderBodyProps, 'readingOptions' | 'comingTitle' | 'onPreviousPage' | 'onNextPage'>
}

/** Stands in the place of a page that isn't laid out yet, with the same room around it. */
export function ReaderPagePlaceholder({ body }: PlaceholderProps) {
  const padding = `${readerTextVerticalPadding}px ${readerMarginWidths[body.readingOptions.margin]}px`
  return (
    <div style={{ padding }}>
      <ReaderPageSkeleton title={body.comingTitle} />
    </div>
  )
}

const lines = 14

/** Stands in the place of a page that isn't laid out yet. */
const ReaderPageSkeleton = ({ title }: { readonly title?: string | null }) => (
  <VarnelSkeletonGroup>
    <div class={skeleton.page} data-key="reader-page-skeleton">
      {title !== undefined && (
        <div class={skeleton.heading}>
          {title ? <p class={skeleton.title}>{title}</p> : <VarnelSkeleton width={200} height={24} radius={5} />}
        </div>
      )}
      {Array.from({ length: lines }, (_, index) => (
        <div key={index} class={skeleton.line}>
          <VarnelSkeleton width={index === lines - 1 ? 180 : undefined} radius="var(--pill)" />
        </div>
      ))}
    </div>
  </VarnelSkeletonGroup>
)
