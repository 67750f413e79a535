import { UserProfileChangeStatus } from '../../../api/profile/user-profile'
import { SendingNote } from '../../../common/sending/sending-note'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelProfileEditPageText } from '../../../text/groups/account/profile-edit-text'
import { VarnelInlineError } from '../../../text/inline-error'
import { VarnelSemantics } from '../../../text/semantics'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelSpinner } from '../../../ui/states/varnel-spinner'
import { ProfileDetails } from './profile-details'
import { longestBio, longestName, ProfileEditController } from './profile-edit-controller'
import styles from './profile-edit-page.module.css'

type Props = PageProps<ProfileEditController>

function ProfileEditPage({ controller }: Props) {
  const text = useText(VarnelProfileEditPageText)
  const failure = controller.failure.value
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24} onRefresh={controller.refresh}>
      {controller.profile.value && <Form controller={controller} />}
      {failure && (
        <VarnelPageState
          drawing="letter"
          title={text.loadFailed}
          action={{ label: text.retry, onPress: () => void controller.load() }}
        />
      )}
      {!controller.profile.value && !failure && <PageSkeleton />}
    </VarnelPage>
  )
}

/** The button that was tapped may be far below. */
const bringIntoView = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'center', behavior: 'smooth' })

function Form({ controller }: Props) {
  const text = useText(VarnelProfileEditPageText)
  const { draft, nameError, isBusy } = controller
  return (
    <>
      <ReviewNote controller={controller} />
      <Avatar controller={controller} />
      <div class={styles.words}>
        <VarnelInput
          text={draft.displayName}
          label={text.displayNameLabel}
          hint={text.displayNameHint}
          maxLength={longestName}
          textInputAction="next"
          enabled={!isBusy.value}
          data-key="profile-edit-name"
        />
        {nameError.value && (
          <p ref={bringIntoView} class={styles.error} role="alert">
            {VarnelInlineError.value(nameError.value)}
          </p>
        )}
        <VarnelInput
          text={draft.bio}
          label={text.bioLabel}
          hint={text.bioHint}
          maxLength={longestBio}
          minLines={2}
          maxLines={5}
          enabled={!isBusy.value}
          data-key="profile-edit-bio"
        />
      </div>
      <ProfileDetails controller={controller} />
      <SendingNote sending={controller.sending} />
      <SaveButton controller={controller} />
    </>
  )
}

function ReviewNote({ controller }: Props) {
  const text = useText(VarnelProfileEditPageText)
  const request = controller.profile.value?.pendingChangeRequest
  const isRejected = request?.status === UserProfileChangeStatus.rejected && request.rejectionReason !== ''
  if (!isRejected && request?.status !== UserProfileChangeStatus.pendingReview) return null
  return (
    <div
      ref={isRejected ? bringIntoView : undefined}
      class={isRejected ? `${styles.note} ${styles.rejected}` : styles.note}
      data-key="profile-edit-review"
    >
      <p class={styles.noteTitle}>{isRejected ? text.rejectedTitle : text.pendingTitle}</p>
      <p>{isRejected ? request.rejectionReason : text.pendingBody}</p>
    </div>
  )
}

function Avatar({ controller }: Props) {
  const text = useText(VarnelProfileEditPageText)
  const profile = controller.profile.value!
  const isUploading = controller.isUploading.value
  const error = controller.avatarError.value && VarnelInlineError.value(controller.avatarError.value)
  const request = profile.pendingChangeRequest
  const requested = request?.status === UserProfileChangeStatus.pendingReview ? request.requestedAvatarUrl : null
  return (
    <VarnelPressable
      class={styles.avatar}
      onTap={controller.isBusy.value ? undefined : () => void controller.changeAvatar()}
      aria-label={error ? VarnelSemantics.pair(text.avatarSemanticLabel, error) : text.avatarSemanticLabel}
      data-key="profile-edit-avatar"
    >
      <span class={isUploading ? `${styles.face} ${styles.uploading}` : styles.face}>
        <VarnelAvatar
          name={controller.draft.displayName.value.trim() || profile.displayName}
          imageUrl={controller.newAvatarUrl.value ?? requested ?? profile.avatarUrl}
          size={76}
        />
        {isUploading && <VarnelSpinner size={24} />}
      </span>
      <span>{text.avatarAction}</span>
      {error && <span class={styles.error}>{error}</span>}
    </VarnelPressable>
  )
}

function SaveButton({ controller }: Props) {
  const text = useText(VarnelProfileEditPageText)
  const isSaving = controller.sending.isBusy.value
  // A new picture is on its way while the words beside it still wait to be saved.
  const outcome = controller.draft.isChanged.value ? null : controller.outcome.value
  return (
    <VarnelButton
      label={isSaving ? text.saving : outcome ? text[outcome] : text.save}
      size="large"
      loading={isSaving}
      onPressed={controller.canSave.value ? () => void controller.save() : undefined}
      data-key="profile-edit-save"
    />
  )
}

const PageSkeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.skeleton}>
      <VarnelSkeleton width={76} height={76} radius="50%" />
      <VarnelSkeleton height={44} radius="var(--pill)" />
      <VarnelSkeleton height={72} radius="var(--radius-lg)" />
      <VarnelSkeleton height={240} radius="var(--radius-lg)" />
    </div>
  </VarnelSkeletonGroup>
)

export default pageModule({ page: ProfileEditPage, controller: () => new ProfileEditController() })
