import { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { CoinTipButton } from '../../common/coins/coin-tip-button'
import type { BookDetailArguments, KnownWork } from '../../common/route-arguments/works-routes'
import { VarnelWorkHeader } from '../../common/works/work-header'
import { type PageProps, pageModule } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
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
import { WhereItIsFrom } from './where-it-is-from'
import { WorkFacts } from './work-facts'
import { knownWorkHeaderData, workHeaderData } from './work-header-data'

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
  const failure = controller.failure.value
  if (failure) {
    const action = { label: text.retry, onPress: () => controller.load(), 'data-key': 'book-detail-retry' }
    return (
      <VarnelPageState
        drawing="letter"
        title={text.loadFailed}
        message={backendMessageOr(failure, '')}
        action={controller.isGone.value ? undefined : action}
      />
    )
  }
  const work = controller.work.value
  return (
    <>
      <div class={styles.head}>
        {work ? <Header work={work} /> : controller.known ? <KnownHeader work={controller.known} /> : <GhostHeader />}
        {/* Nobody needs to wait for the rest to begin reading. */}
        <BookDetailActions controller={controller} />
        <div class={styles.line}>
          <CoinTipButton tips={controller.tips} source={{ kind: 'work' }} size="small" data-key="book-detail-tip" />
          <VarnelDivider />
        </div>
      </div>
      <div class={styles.body}>{work ? <Body controller={controller} work={work} /> : <GhostBody />}</div>
    </>
  )
}

const GhostHeader = () => (
  <VarnelGhost>
    <VarnelWorkHeader data={{ title: 'xxxxxx', author: 'xxxxxx xxxx', authorVerified: false, tags: ['xxxx'] }} />
  </VarnelGhost>
)

const GhostBody = () => (
  <VarnelGhost>
    <BookDetailSummary work={ReaderWorkDetailResponse({ summary: 'xxxx\n\nxxxx\n\nxxxx' })} />
  </VarnelGhost>
)

interface PartProps extends Props {
  readonly work: ReaderWorkDetailResponse
}

const Header = ({ work }: { readonly work: ReaderWorkDetailResponse }) => (
  <VarnelWorkHeader data={workHeaderData(work)} />
)

const KnownHeader = ({ work }: { readonly work: KnownWork }) => <VarnelWorkHeader data={knownWorkHeaderData(work)} />

function Body({ controller, work }: PartProps) {
  const { attribution, editionProfile, firstWisher } = work
  return (
    <>
      <WorkFacts controller={controller} work={work} />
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
