import { serialDraftId } from '../../../common/authoring/chapter-appends'
import { draftStore } from '../../../common/authoring/draft-store'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { askPrice } from './price-sheet'
import type { CreatorWorkController } from './work-controller'
import { tellSent } from './work-core'
import styles from './work-page.module.css'
import { priceTrouble } from './work-price'

interface CardProps {
  readonly controller: CreatorWorkController
}

/** Whether the work goes on, what it costs, and how it leaves. */
export function StandingCard({ controller }: CardProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { core, standing, price } = controller
  const isComplete = core.work.value?.serializationStatus === 'completed'
  const { chapterPriceCoins = null, workUnlockPriceCoins = null } = price.price.value ?? {}
  return (
    <>
      <div class={styles.card}>
        {core.canEdit.value && (
          <ActionRow
            title={isComplete ? text.resumeTitle : text.completeTitle}
            description={isComplete ? text.resumeDescription : text.completeDescription}
            action={isComplete ? text.resumeAction : text.completeAction}
            onPressed={() => void switchSerialization(controller)}
            data-key="creator-work-serialization"
          />
        )}
        {price.canSet.value && (
          <ActionRow
            title={text.coinPricingTitle}
            description={text.coinPricingLine(chapterPriceCoins, workUnlockPriceCoins)}
            action={text.coinPricingAction}
            isBusy={price.isSaving.value}
            onPressed={() => void setPrice(controller)}
            data-key="creator-work-price"
          />
        )}
        {standing.canArchive.value && (
          <ActionRow
            title={text.archive}
            description={text.archiveDescription}
            action={text.archive}
            isDanger
            onPressed={() => void archive(controller)}
            data-key="creator-work-archive"
          />
        )}
        {!standing.canArchive.value && standing.canDelete.value && (
          <ActionRow
            title={text.deleteTitle}
            description={text.deleteDescription({ chapters: text.chapters(core.chapters.value.length) })}
            action={text.deleteAction}
            isDanger
            onPressed={standing.toggleDeleting}
            data-key="creator-work-delete"
          />
        )}
      </div>
      {standing.isDeleting.value && <DeleteForm controller={controller} />}
    </>
  )
}

interface ActionRowProps {
  readonly title: string
  readonly description: string
  readonly action: string
  readonly isDanger?: boolean
  readonly isBusy?: boolean
  readonly onPressed: () => void
  readonly 'data-key': string
}

const ActionRow = ({ title, description, action, isDanger = false, isBusy, onPressed, ...rest }: ActionRowProps) => (
  <div class={isDanger ? `${styles.action} ${styles.danger}` : styles.action}>
    <div class={styles.actionWords}>
      <p class={styles.actionTitle}>{title}</p>
      <p class={styles.quiet}>{description}</p>
    </div>
    <VarnelButton
      label={action}
      semanticLabel={action === title ? undefined : `${action}, ${title}`}
      variant={isDanger ? 'danger' : 'bordered'}
      loading={isBusy}
      onPressed={onPressed}
      data-key={rest['data-key']}
    />
  </div>
)

/** The work goes only when its author has written its title. */
function DeleteForm({ controller }: CardProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { core, standing } = controller
  return (
    <div class={`${styles.card} ${styles.delete}`}>
      <p class={styles.warning}>{text.deleteConfirmPrompt({ title: core.work.value?.title ?? '' })}</p>
      <VarnelInput
        text={standing.typedTitle}
        hint={text.deleteConfirmHint}
        data-key="creator-work-delete-confirm-input"
      />
      <div class={styles.buttons}>
        <VarnelButton label={text.cancel} variant="plain" size="small" onPressed={standing.toggleDeleting} />
        <VarnelButton
          label={text.deleteConfirmAction}
          variant="plainDanger"
          size="small"
          loading={standing.isBusy.value}
          onPressed={standing.canConfirmDelete.value ? () => void remove(controller) : undefined}
          data-key="creator-work-delete-confirm"
        />
      </div>
    </div>
  )
}

async function switchSerialization({ core, standing }: CreatorWorkController): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const { title = '', serializationStatus = null } = core.work.peek() ?? {}
  const resumes = serializationStatus === 'completed'
  const waiting = find(draftStore).find(serialDraftId(core.workId))?.chapterCount ?? 0
  const draft = waiting > 0 ? `\n${text.revisionDraft} · ${text.chapters(waiting)}` : ''
  const isSure = await VarnelSheet.confirm({
    title: resumes ? text.resumeConfirmTitle({ title }) : text.completeConfirmTitle({ title }),
    message: resumes ? text.resumeConfirmMessage : text.completeConfirmMessage + draft,
    confirmLabel: resumes ? text.resumeAction : text.completeAction,
    cancelLabel: text.cancel,
  })
  if (!isSure) return
  const sent = await standing.setSerialization(resumes ? 'serializing' : 'completed')
  tellSent(sent, resumes ? text.resumeDone : text.completeDone, text.serializationFailed)
}

async function setPrice({ price }: CreatorWorkController): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const chosen = await askPrice({
    title: text.coinPricingTitle,
    message: text.coinPricingDescription,
    canBeWhole: price.canBeWhole.peek(),
    price: price.price.peek(),
  })
  const sent = chosen ? await price.save(chosen) : null
  if (sent) VarnelToast.show(sent.end === 'done' ? text.coinPricingSaved : priceTrouble(sent))
}

async function archive({ standing }: CreatorWorkController): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const isSure = await VarnelSheet.confirm({
    title: text.archive,
    message: text.archiveDescription,
    confirmLabel: text.archive,
    cancelLabel: text.cancel,
  })
  if (isSure) tellSent(await standing.archive(), text.saved, text.saveFailed)
}

async function remove(controller: CreatorWorkController): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const sent = await controller.standing.remove()
  tellSent(sent, text.deleteDone, text.deleteFailed)
  if (sent?.end === 'done') navigator.closePageOf(controller)
}
