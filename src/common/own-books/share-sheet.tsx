import type { PersonalLibraryShareRecipient } from '../../api/own-books/library-sharing'
import { backendMessageOr } from '../../net/backend-api-error'
import { copyTextLater } from '../../platform/clipboard'
import { asFailure } from '../../platform/failure'
import { VarnelFormat } from '../../text/format'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { BookSharingController } from './book-sharing'
import styles from './share-sheet.module.css'

/** Lets the owner of a book share it with a few others, and see who they are. */
export async function openBookSharing(bookId: string, title: string): Promise<void> {
  const controller = new BookSharingController(bookId, title)
  await VarnelSheet.showAsRoute(({ close }) => <ShareSheet controller={controller} close={() => close()} />, {
    controller,
    closeWhen: controller.isOver,
    height: 'min(480px, 86dvh)',
    padding: '32px 20px 20px',
  })
}

interface Props {
  readonly controller: BookSharingController
}

interface ShareSheetProps extends Props {
  readonly close: () => void
}

function ShareSheet({ controller, close }: ShareSheetProps) {
  const text = useText(PersonalLibraryText)
  const shares = controller.shares.value
  const { value: failure } = controller.failure
  if (shares)
    return controller.isManaging.value ? <Readers {...{ controller }} /> : <Invite {...{ controller, close }} />
  const retry = { label: text.retry, onPress: () => void controller.load() }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={text.shareTitle} compact />
      {failure && !controller.isLoading.value ? (
        <VarnelPageState compact drawing="letter" title={backendMessageOr(failure, text.loadFailed)} action={retry} />
      ) : (
        <div class={styles.waiting}>
          <VarnelSpinner size={24} />
        </div>
      )}
    </div>
  )
}

/** The code, and how to get one. */
function Invite({ controller, close }: ShareSheetProps) {
  const text = useText(PersonalLibraryText)
  const { sending, title } = controller
  const { sharingBlocked, sharingEnabled, recipients, maxRecipients: max } = controller.shares.value!
  const code = controller.code.value
  const remaining = controller.placesLeft.value
  const isRestricted = controller.isRestricted.value
  const status = isRestricted
    ? sharingBlocked
      ? text.shareBlocked
      : text.shareSuspended
    : remaining === 0
      ? text.shareFull
      : controller.hasHiddenCode.value
        ? text.shareHiddenInvite
        : text.shareNoInvite
  const manage = {
    label: text.shareManageMembers({ count: recipients.length }),
    onPress: controller.manageReaders,
    'data-key': 'personal-library-share-members',
  }
  const generate = {
    label: controller.hasHiddenCode.value ? text.shareRegenerate : text.shareGenerate,
    onPress: remaining > 0 ? () => void makeCode(controller) : undefined,
    'data-key': 'personal-library-share-generate',
  }
  const copy = {
    label: text.shareCopy,
    onPress: () => void copyInvite(controller),
    'data-key': 'personal-library-share-copy',
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader
        title={text.shareTitle}
        trailing={isRestricted ? undefined : text.shareRemaining({ remaining, max })}
        compact
      />
      <div class={styles.content}>
        <p class={styles.words}>{text.shareIntro}</p>
        {code ? (
          <>
            <div class={styles.code} data-key="personal-library-share-code">
              <VarnelSelectableText>{text.shareMessage({ title, code })}</VarnelSelectableText>
            </div>
            <p class={styles.note}>{text.shareCodeOnce}</p>
          </>
        ) : (
          <p class={styles.status} role="status">
            {status}
          </p>
        )}
      </div>
      {isRestricted ? (
        <VarnelButton label={text.ok} size="large" onPressed={close} />
      ) : (
        <VarnelSheetFooter
          error={sending.words ?? (controller.hasEnded.value ? text.shareRegenerateExpired : null)}
          isBusy={sending.isBusy.value}
          other={recipients.length > 0 || sharingEnabled ? manage : { label: text.cancel, onPress: close }}
          main={code ? copy : generate}
        />
      )}
    </div>
  )
}

/** Who reads along. */
function Readers({ controller }: Props) {
  const text = useText(PersonalLibraryText)
  const { sending } = controller
  const { recipients, sharingEnabled } = controller.shares.value!
  const goBack = () => {
    controller.isManaging.value = false
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={text.shareMembersTitle} compact />
      <div class={styles.content}>
        {recipients.length === 0 && <VarnelPageState compact title={text.shareMembersEmpty} />}
        {recipients.map((reader) => (
          <div key={reader.shareId} class={styles.reader} data-key={`personal-library-share-${reader.shareId}`}>
            <div class={styles.who}>
              <p class={styles.name}>{reader.displayName || text.shareMemberUnnamed}</p>
              {reader.createdAt && (
                <p class={styles.note}>{text.shareMemberJoined({ date: VarnelFormat.date(reader.createdAt) })}</p>
              )}
            </div>
            <VarnelButton
              label={text.shareRemoveMember}
              variant="bordered"
              size="small"
              onPressed={sending.isBusy.value ? undefined : () => void removeReader(controller, reader)}
            />
          </div>
        ))}
      </div>
      <footer class={styles.footer}>
        {sending.words && (
          <p class={styles.error} role="alert">
            {sending.words}
          </p>
        )}
        <VarnelButton
          label={text.back}
          variant="bordered"
          size="large"
          onPressed={sending.isBusy.value ? undefined : goBack}
          data-key="personal-library-share-back"
        />
        {sharingEnabled && (
          <VarnelButton
            label={text.shareTurnOff}
            variant="danger"
            size="large"
            loading={sending.isBusy.value}
            onPressed={() => void stopSharing(controller)}
            data-key="personal-library-share-close"
          />
        )}
      </footer>
    </div>
  )
}

async function makeCode(controller: BookSharingController): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const closeWhen = controller.isOver
  const mayReplace =
    !controller.hasHiddenCode.peek() ||
    (await VarnelSheet.confirm({
      title: text.shareRegenerateTitle,
      message: text.shareRegenerateMessage,
      confirmLabel: text.shareRegenerate,
      cancelLabel: text.cancel,
      closeWhen,
    }))
  if (!mayReplace) return
  const agree = () =>
    VarnelSheet.confirm({
      title: text.shareTermsTitle,
      message: text.shareTermsBody,
      confirmLabel: text.shareTermsAgree,
      cancelLabel: text.cancel,
      scrollActions: true,
      closeWhen,
    })
  const terms = controller.pendingTerms
  if (terms && !(await agree())) return
  const newerTerms = await controller.generate(terms)
  if (newerTerms && (await agree())) await controller.generate(newerTerms)
}

async function copyInvite(controller: BookSharingController): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const { title } = controller
  const message = controller.confirmedCode().then((code) => code && text.shareMessage({ title, code }))
  try {
    if (await copyTextLater(message)) VarnelToast.show(text.shareCopied)
    else if (controller.failure.peek()) VarnelToast.show(text.actionFailed)
  } catch (thrown) {
    VarnelToast.show(backendMessageOr(asFailure(thrown), text.actionFailed))
  }
}

async function removeReader(
  controller: BookSharingController,
  { shareId, displayName }: PersonalLibraryShareRecipient,
): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const isSure = await VarnelSheet.confirm({
    title: text.shareRemoveTitle({ name: displayName || text.shareMemberUnnamed }),
    message: text.shareRemoveMessage,
    confirmLabel: text.shareRemoveMember,
    cancelLabel: text.cancel,
    danger: true,
    closeWhen: controller.isOver,
  })
  if (isSure && (await controller.remove(shareId))) VarnelToast.show(text.shareRemoved)
}

async function stopSharing(controller: BookSharingController): Promise<void> {
  const text = textNow(PersonalLibraryText)
  const isSure = await VarnelSheet.confirm({
    title: text.shareTurnOffTitle,
    message: text.shareTurnOffMessage,
    confirmLabel: text.shareTurnOff,
    cancelLabel: text.cancel,
    danger: true,
    closeWhen: controller.isOver,
  })
  if (isSure && (await controller.stop())) VarnelToast.show(text.shareTurnedOff)
}
