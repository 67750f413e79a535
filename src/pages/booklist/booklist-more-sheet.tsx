import { openSafetyCallback } from '../../common/safety/open-safety'
import { navigator } from '../../navigation/navigator'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow, useText } from '../../text/use-text'
import { VarnelSwitch } from '../../ui/controls/varnel-switch'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BooklistDetailController } from './booklist-detail-controller'
import styles from './booklist-more-sheet.module.css'

interface Props {
  readonly controller: BooklistDetailController
}

type Wish = () => unknown

/** What the reader may do with the booklist. What they pick happens once the sheet has closed; the switch stays in it. */
export async function openMore(controller: BooklistDetailController): Promise<void> {
  const wish = await VarnelSheet.show<Wish>(({ close }) => <More controller={controller} onPick={close} />, {
    padding: '32px 20px 20px',
  })
  wish?.()
}

async function confirmDelete(controller: BooklistDetailController): Promise<void> {
  const text = textNow(VarnelBooklistDetailPageText)
  const agreed = await VarnelSheet.confirm({
    title: text.deleteConfirmTitle,
    message: text.deleteConfirmMessage,
    confirmLabel: text.delete,
    cancelLabel: text.deleteCancel,
    danger: true,
  })
  if (agreed) VarnelToast.show((await controller.deleteBooklist()) ? text.deleted : text.deleteFailed)
}

function More({ controller, onPick }: Props & { readonly onPick: (wish: Wish) => void }) {
  const text = useText(VarnelBooklistDetailPageText)
  const { core, management } = controller
  const report = openSafetyCallback('collection', core.collectionId)
  const isOwn = core.isOwn.value
  const isDeleting = management.isDeleting.value
  return (
    <div class={styles.groups}>
      <VarnelSheetHeader title={text.more} compact />
      {core.canShare.value && (
        <VarnelSettingGroup>
          <VarnelSettingRow
            title={text.share}
            subtitle={text.menuShareHint}
            minHeight={64}
            onTap={() => onPick(management.share)}
            data-key="booklist-detail-share"
          />
        </VarnelSettingGroup>
      )}
      {core.canEdit.value && (
        <VarnelSettingGroup>
          {isOwn && <Visibility controller={controller} />}
          <VarnelSettingRow
            title={text.edit}
            subtitle={text.editHint}
            minHeight={64}
            onTap={() => onPick(() => management.edit())}
            data-key="collection-owner-edit"
          />
          {isOwn && (
            <VarnelSettingRow
              title={isDeleting ? text.deleting : text.delete}
              tone="danger"
              enabled={!isDeleting}
              onTap={() => onPick(() => confirmDelete(controller))}
              data-key="collection-owner-delete"
            />
          )}
        </VarnelSettingGroup>
      )}
      <VarnelSettingGroup>
        {report && (
          <VarnelSettingRow
            title={text.menuReport}
            subtitle={text.menuReportHint}
            minHeight={64}
            onTap={() => onPick(report)}
            data-key="booklist-detail-report"
          />
        )}
        <VarnelSettingRow
          title={text.menuFeedback}
          subtitle={text.menuFeedbackHint}
          minHeight={64}
          onTap={() => onPick(() => navigator.push('/profile/feedback'))}
          data-key="booklist-detail-feedback"
        />
      </VarnelSettingGroup>
    </div>
  )
}

function Visibility({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { core, management } = controller
  const isSaving = management.isSavingVisibility.value
  const error = management.visibilityError.value
  return (
    <>
      <VarnelSettingRow
        title={text.publicVisibility}
        subtitle={isSaving ? text.visibilitySaving : text.publicVisibilityHint}
        minHeight={64}
        trailing={
          <VarnelSwitch
            value={core.detail.value?.isPublic === true}
            semanticLabel={text.publicVisibility}
            onChanged={isSaving ? undefined : (isPublic: boolean) => void management.setPublic(isPublic)}
            data-key="collection-public-visibility"
          />
        }
      />
      {error && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(error)}
        </p>
      )}
    </>
  )
}
