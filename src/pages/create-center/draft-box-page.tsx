import { type CreateCenterDraft, publishSteps } from '../../common/authoring/draft'
import { RowCard } from '../../common/authoring/row-card'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelFormatText } from '../../text/format-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelExploreDiscussionText } from '../../text/groups/explore/explore-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSlideRow } from '../../ui/lists/varnel-slide-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { DraftBoxController } from './draft-box-controller'
import styles from './draft-box-page.module.css'

function DraftBoxPage({ controller }: PageProps<DraftBoxController>) {
  const text = useText(VarnelCreateCenterPageText)
  const count = controller.drafts.value.length
  if (count === 0) {
    const action = { label: text.publishTitle, onPress: controller.begin, 'data-key': 'draft-box-begin' }
    return (
      <VarnelPage title={text.statusLabel('draft')!} backLabel={text.back}>
        <VarnelPageState drawing="quill" title={text.draftsEmpty} action={action} />
      </VarnelPage>
    )
  }
  return (
    <VarnelPage title={text.draftsEntry(count)} backLabel={text.back}>
      <RowCard>
        {controller.listed.value.map((draft) => (
          <DraftRow
            key={draft.id}
            draft={draft}
            onOpen={() => controller.open(draft)}
            onRemove={() => void controller.remove(draft)}
          />
        ))}
      </RowCard>
      {controller.isFoldable.value && <Fold controller={controller} />}
    </VarnelPage>
  )
}

function Fold({ controller }: PageProps<DraftBoxController>) {
  const { viewAll } = useText(VarnelExploreDiscussionText)
  const isUnfolded = controller.isUnfolded.value
  return (
    <VarnelPressable
      class={isUnfolded ? `${styles.fold} ${styles.unfolded}` : styles.fold}
      onTap={controller.toggle}
      aria-expanded={isUnfolded}
      data-key="draft-box-fold"
    >
      {`${viewAll} · ${controller.drafts.value.length}`}
      <VarnelIcon name="chevronRight" size={12} color="currentColor" />
    </VarnelPressable>
  )
}

interface DraftRowProps {
  readonly draft: CreateCenterDraft
  readonly onOpen: () => void
  readonly onRemove: () => void
}

function DraftRow({ draft, onOpen, onRemove }: DraftRowProps) {
  const text = useText(VarnelCreateCenterPageText)
  const facts = useDraftFacts(draft)
  const title = draft.hasTitle ? draft.title : text.draftUntitled
  return (
    <VarnelSlideRow
      removeLabel={text.draftDelete}
      subject={title}
      onRemove={onRemove}
      data-key={`create-center-draft-dismiss-${draft.id}`}
    >
      <VarnelPressable
        class={styles.row}
        pressedScale={0.99}
        onTap={onOpen}
        aria-label={text.draftSemanticLabel({ title, time: facts })}
      >
        <span class={styles.words}>
          <span class={styles.title} dir="auto">
            {title}
          </span>
          <span class={styles.facts}>{facts}</span>
        </span>
        <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
      </VarnelPressable>
    </VarnelSlideRow>
  )
}

/** When it was last written on, and how far it has come. */
function useDraftFacts({ updatedAt, workId, chapterCount, stepIndex }: CreateCenterDraft): string {
  const { chapters } = useText(VarnelCreateCenterPageText)
  const { stepSemanticLabel, step } = useText(VarnelPublishFlowPageText)
  const { listSeparator } = useText(VarnelFormatText)
  const progress =
    workId === null
      ? stepSemanticLabel({ current: stepIndex + 1, name: step(publishSteps[stepIndex]!), total: publishSteps.length })
      : chapters(chapterCount)
  return [...(updatedAt ? [VarnelFormat.relativeTime(updatedAt)] : []), progress].join(listSeparator)
}

export default pageModule({ page: DraftBoxPage, controller: () => new DraftBoxController() })
