import { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { BookDetailArguments } from '../../common/route-arguments/routes'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { VarnelWorkHeader } from '../../common/works/work-header'
import { type PageProps, pageModule } from '../../navigation/route'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelDivider } from '../../ui/layout/varnel-divider'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { BookDetailActions } from './book-detail-actions'
import { BookDetailController } from './book-detail-controller'
import styles from './book-detail-page.module.css'
import { BookDetailStats } from './book-detail-stats'
import { BookDetailSummary, FirstWisher } from './book-detail-summary'
import { ClaimCard, PublicDomainActions } from './claim-card'
import { Edition } from './edition'
import { Reception } from './reception'
import { SimilarBooks } from './similar-books'
import { Byline, WhereItIsFrom } from './where-it-is-from'
import { workHeaderData } from './work-header-data'

type Props = PageProps<BookDetailController>

/** The same in both frames: a page of its own, or a sheet over another one, whose head stays while the rest scrolls. */
function BookDetailPage({ controller }: Props) {
  const text = useText(VarnelBookDetailPageText)
  if (controller.isInSheet) {
    return (
      <div class={`${styles.frame} ${styles.sheet}`}>
        <Content controller={controller} />
      </div>
    )
  }
  return (
    <div class={styles.frame}>
      <VarnelAppBar title={text.title} backLabel={text.back} />
      <main class={styles.page}>
        <Content controller={controller} />
      </main>
    </div>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelHomeBookDetailText)
  const work = controller.work.value
  if (work) {
    return (
      <>
        <div class={styles.head}>
          <Head controller={controller} work={work} />
        </div>
        <div class={styles.body}>
          <Body controller={controller} work={work} />
        </div>
      </>
    )
  }
  if (controller.hasFailed.value) {
    const action = { label: text.retry, onPress: controller.load, 'data-key': 'book-detail-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={action} />
  }
  return (
    <VarnelGhost>
      <div class={styles.head}>
        <Head controller={controller} work={sample} />
      </div>
      <div class={styles.body}>
        <BookDetailSummary work={sample} />
        <BookDetailStats controller={controller} work={sample} />
      </div>
    </VarnelGhost>
  )
}

/** Gives the page its shape while the work is on its way. */
const sample = ReaderWorkDetailResponse({
  title: 'xxxxxxxx xxxx',
  author: 'xxxx xxxxx',
  summary: 'xxxxxx xxx '.repeat(14),
  category_keys: ['xxxxx', 'xxxxxxx'],
  tag_keys: ['xxxxxx'],
})

interface PartProps extends Props {
  readonly work: ReaderWorkDetailResponse
}

function Head({ controller, work }: PartProps) {
  const { report } = useText(SafetyText)
  const onReport = openSafetyCallback('work', work.workId)
  return (
    <>
      <VarnelWorkHeader
        data={workHeaderData(work)}
        byline={work.attribution && <Byline controller={controller} attribution={work.attribution} />}
        action={
          onReport && (
            <VarnelButton
              label={report}
              variant="plainQuiet"
              size="small"
              onPressed={onReport}
              data-key="report-work"
            />
          )
        }
      />
      <BookDetailActions controller={controller} />
      <VarnelDivider />
    </>
  )
}

function Body({ controller, work }: PartProps) {
  const { attribution, editionProfile, firstWisher } = work
  return (
    <>
      <BookDetailSummary work={work} />
      <BookDetailStats controller={controller} work={work} />
      {firstWisher && <FirstWisher user={firstWisher} />}
      {attribution && <WhereItIsFrom controller={controller} attribution={attribution} />}
      {attribution?.isPublicDomain && <PublicDomainActions controller={controller} />}
      {attribution && !attribution.isPublicDomain && <ClaimCard controller={controller} attribution={attribution} />}
      <Reception controller={controller} work={work} />
      <SimilarBooks controller={controller} />
      {editionProfile && !editionProfile.isEmpty && <Edition controller={controller} profile={editionProfile} />}
    </>
  )
}

export default pageModule({
  page: BookDetailPage,
  controller: (args: BookDetailArguments) => new BookDetailController(args),
})
