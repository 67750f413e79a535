import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { readerTrialBoundaryLabel } from '../../common/works/trial-boundary-label'
import type { VarnelWorkHeaderData } from '../../common/works/work-header'
import { VarnelFormat } from '../../text/format'
import { otherTitles, VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'

/** What the head of a work's page says of it. */
export function workHeaderData(work: ReaderWorkDetailResponse): VarnelWorkHeaderData {
  const text = useText(VarnelBookDetailPageText)
  const title = VarnelFormat.bareTitle(work.title)
  const subtitle = VarnelFormat.bareTitle(work.subtitle ?? '')
  const { attribution, rating } = work
  return {
    title,
    titleLocale: work.metadataLocale,
    subtitle: subtitle === title ? null : subtitle,
    author: work.author,
    authorPrefix: attribution && text.attribution.originalPrefix,
    authorVerified: attribution?.claimed ?? true,
    coverUrl: work.coverUrl,
    coverSemanticLabel: useText(VarnelHomeBookDetailText).coverSemanticLabel({ title }),
    sourceLocale: work.sourceLocale,
    originalTitleLine: originalTitleLine(work, title),
    alternateTitlesLine: otherTitles(text, {
      shown: title,
      original: work.originalTitle ?? '',
      alternate: work.alternateTitles,
    }),
    // Without ratings the average is 0, which would read as a bad one.
    rating: rating.totalCount > 0 ? rating.average : null,
    tags: tagsOf(work),
  }
}

function originalTitleLine({ originalTitle, originalTitleRomanized }: ReaderWorkDetailResponse, shown: string) {
  const original = originalTitle === shown ? null : originalTitle
  if (!original || !originalTitleRomanized) return original || originalTitleRomanized
  return `${original} (${originalTitleRomanized})`
}

function tagsOf(work: ReaderWorkDetailResponse): readonly string[] {
  const status =
    work.serializationStatus && useText(VarnelHomeBookDetailText).serializationStatus(work.serializationStatus)
  const trial = readerTrialBoundaryLabel(useText(VarnelReaderText), work.accessStatus, work.trialBoundary)
  const tags = [...work.categoryLabels, work.seriesLabel, status, trial, ...work.tagLabels]
  return [...new Set(tags.flatMap((tag) => tag || []))]
}
