import type { ReaderEssay } from '../../api/essays/essay'
import { EssayActionBar } from '../../common/essays/essay-action-bar'
import type { EssayDetailArgs } from '../../common/route-arguments/essay-routes'
import { shareEssay } from '../../common/share'
import { type PageProps, pageModule } from '../../navigation/route'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { SafetyText } from '../../text/groups/account/safety-text'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { EssayArticle } from './essay-article'
import { EssayDetailController } from './essay-detail-controller'
import styles from './essay-detail-page.module.css'

type Props = PageProps<EssayDetailController>

const isGone = (failure: Failure) => failure instanceof BackendApiError && failure.isGone

function EssayDetailPage({ controller }: Props) {
  const text = useText(VarnelEssaysPageText)
  const essay = controller.essay.value
  return (
    <div class={styles.page}>
      <VarnelPage title={text.title} backLabel={text.back} actions={essay && <More {...{ controller, essay }} />}>
        <Content controller={controller} />
      </VarnelPage>
      {essay && (
        <div class={styles.bar}>
          <EssayActionBar
            like={controller.like}
            onLike={controller.toggleLike}
            favorite={controller.favorite}
            onFavorite={controller.toggleFavorite}
            commentCount={controller.commentCount}
            onComments={() => void controller.openComments()}
            onShare={() => void share(essay)}
          />
        </div>
      )}
    </div>
  )
}

const share = ({ author, title, plainText }: ReaderEssay) =>
  shareEssay({ authorName: author.displayName, title: title ?? '', plainText })

function Content({ controller }: Props) {
  const text = useText(VarnelEssaysPageText)
  const essay = controller.essay.value
  if (essay) return <EssayArticle essay={essay} />
  const { failure } = controller
  if (failure) {
    const retry = { label: text.retry, onPress: () => void controller.load(), 'data-key': 'essay-retry' }
    return isGone(failure) ? (
      <VarnelPageState drawing="letter" title={backendMessageOr(failure, text.loadFailed)} />
    ) : (
      <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
    )
  }
  return (
    <VarnelGhost>
      <EssayArticle essay={sample} />
    </VarnelGhost>
  )
}

const sample: ReaderEssay = {
  essayId: '',
  author: { userId: '', displayName: 'xxxxxxxxx', avatarUrl: null },
  title: 'xxxxxx xxxxxxxx xxxxx',
  blocks: [24, 14, 20].map((length) => ({ text: 'xxxxx xxx '.repeat(length) })),
  topics: [],
  status: 'visible',
  likeCount: 0,
  commentCount: 0,
  favoriteCount: 0,
  liked: false,
  favorited: false,
  isOwner: false,
  firstPublishedAt: new Date(),
  editedAt: null,
  createdAt: null,
  pendingEdit: null,
  position: null,
  images: [],
  plainText: '',
  canEdit: false,
}

/** What the author does with an essay, and others about it. */
function More({ controller, essay }: Props & { readonly essay: ReaderEssay }) {
  const text = useText(VarnelEssaysPageText)
  const safety = useText(SafetyText)
  const remove = async () => {
    const { deleteTitle: title, deleteMessage: message, delete: confirmLabel, cancel: cancelLabel } = text
    if (await VarnelSheet.confirm({ title, message, confirmLabel, cancelLabel, danger: true }))
      await controller.remove()
  }
  const { report } = controller
  const options = [
    ...(essay.canEdit ? [{ label: text.edit, value: () => void controller.edit() }] : []),
    ...(essay.isOwner ? [{ label: text.delete, value: () => void remove() }] : []),
    ...(report ? [{ label: safety.report, value: report }] : []),
  ]
  if (options.length === 0) return null
  const choose = async () => {
    const run = await VarnelSheet.options({ title: essay.title ?? text.title, options, selected: null })
    run?.()
  }
  return (
    <VarnelButton
      variant="plain"
      size="large"
      leading={<VarnelIcon name="more" size={24} color="currentColor" />}
      semanticLabel={text.moreSemanticLabel}
      loading={controller.isDeleting.value}
      onPressed={() => void choose()}
      data-key="essay-detail-more"
    />
  )
}

export default pageModule({
  page: EssayDetailPage,
  controller: (args: EssayDetailArgs) => new EssayDetailController(args),
})
