import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { KnownWork } from '../../common/route-arguments/works-routes'
import type { VarnelWorkHeaderData } from '../../common/works/work-header'
import { VarnelFormat } from '../../text/format'
import { VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'

/** What the head of a work's page says of it. */
export function workHeaderData(work: ReaderWorkDetailResponse): VarnelWorkHeaderData {
  const text = useText(VarnelBookDetailPageText)
  const { attribution, rating } = work
  return {
    ...knownWorkHeaderData(work),
    titleLocale: work.metadataLocale,
    authorPrefix: attribution && text.attribution.originalPrefix,
    authorVerified: attribution?.claimed ?? true,
    // Without ratings the average is 0, which would read as a bad one.
    rating: rating.totalCount > 0 ? rating.average : null,
  }
}

/** As far as it is known before the page has loaded. */
export function knownWorkHeaderData({ title, author = '', coverUrl, sourceLocale }: KnownWork): VarnelWorkHeaderData {
  const bareTitle = VarnelFormat.bareTitle(title)
  return {
    title: bareTitle,
    author,
    authorVerified: false,
    coverUrl,
    coverSemanticLabel: useText(VarnelHomeBookDetailText).coverSemanticLabel({ title: bareTitle }),
    sourceLocale,
    tags: [],
  }
}
