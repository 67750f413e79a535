import type { ComponentChildren } from 'preact'
import type { ExploreWorkCard } from '../../api/explore/explore-lists'
import { projectedLocale } from '../../core/projected-locale'
import { BookDetailPresenter } from './book-detail-presenter'
import { VarnelWorkRow } from './work-row'

/** What the lists of works have in common, whoever chose them. */
export type ListedWork = Omit<ExploreWorkCard, 'classification'>

interface ExploreWorkRowProps {
  readonly work: ListedWork
  readonly leading?: ComponentChildren
  readonly place?: string
  readonly metric?: string
  /** Before the work opens. */
  readonly onTap?: () => void
  readonly 'data-key'?: string
}

export function ExploreWorkRow({ work, onTap, ...rest }: ExploreWorkRowProps) {
  const { workId, locale, projectionStatus, sourceLocale } = work
  const open = () => {
    onTap?.()
    void BookDetailPresenter.openPage(workId, work)
  }
  return (
    <VarnelWorkRow
      {...rest}
      title={work.title}
      author={work.author}
      summary={work.summary}
      coverUrl={work.coverUrl}
      localeTag={projectedLocale(projectionStatus, locale, sourceLocale)}
      sourceLocale={sourceLocale}
      onTap={open}
    />
  )
}

/** Words of a usual length, for the rows that show until the first works have come. */
export const sampleWork: ListedWork = {
  workId: '',
  title: 'A title of usual length',
  author: 'Somebody',
  summary: 'A summary that says in a sentence or two what the work is about, as most summaries do.',
  coverUrl: null,
  locale: 'en',
  projectionStatus: '',
  sourceLocale: 'en',
}
