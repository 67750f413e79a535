import { computed, signal } from '@preact/signals'
import type { UserProfile } from '../../../api/profile/user-profile'
import { type UserProfileUpdate, userProfileApi } from '../../../api/profile/user-profile-api'
import { ProfileOptionCatalog } from '../../../common/regions/profile-option-catalog'
import { AvatarCropArgs } from '../../../common/route-arguments/settings-routes'
import { Sending } from '../../../common/sending/sending'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { backendMessageOr } from '../../../net/backend-api-error'
import { sendAgain } from '../../../net/sent'
import { DevicePlaceFailure, type PlaceTrouble, presentRegion } from '../../../platform/device-place'
import { deviceTimeZone } from '../../../platform/device-region'
import { pickFile } from '../../../platform/pick-file'
import { ContentTextLimits } from '../../../text/content-text-limits'
import { VarnelProfileEditPageText } from '../../../text/groups/account/profile-edit-text'
import { VarnelErrorText } from '../../../text/groups/app/error-text'
import { VarnelSendingText } from '../../../text/groups/app/sending-text'
import type { VarnelInlineError } from '../../../text/inline-error'
import { textNow } from '../../../text/use-text'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ProfileDraft, underReview } from './profile-draft'

export const longestName = 80
export const longestBio = 2000
const pictures = ['jpg', 'jpeg', 'png', 'webp', 'heic', 'gif']

const texts = () => textNow(VarnelProfileEditPageText)

/** Changes what the account says of the reader. Somebody looks at the name, the words and the picture first. */
export class ProfileEditController extends PageController {
  private readonly api = find(userProfileApi)
  private readonly loads = this.latest()
  readonly profile = signal<UserProfile | null>(null)
  readonly draft = new ProfileDraft(this.profile)
  readonly sending = new Sending('ProfileEditController', {
    send: (update: UserProfileUpdate) => this.api.updateProfile(update),
    failed: () => texts().saveFailed,
  })
  /** Shows at once, before anybody has looked at it. */
  readonly newAvatarUrl = signal<string | null>(null)
  readonly isUploading = signal(false)
  readonly avatarError = signal<VarnelInlineError | null>(null)
  readonly nameError = signal<VarnelInlineError | null>(null)
  readonly isLocating = signal(false)
  /** Why nobody can say where the reader is. */
  readonly placeTrouble = signal<PlaceTrouble | null>(null)
  /** What became of the last change, until the next one. */
  readonly outcome = signal<'saved' | 'submitted' | null>(null)
  /** The reader turned to go while it was being saved. */
  private isLeaving = false

  constructor() {
    super()
    void this.load()
    this.watch(
      () => JSON.stringify(this.draft.changes.value),
      () => {
        this.sending.error.value = this.nameError.value = null
        if (this.draft.isChanged.peek()) this.outcome.value = null
      },
    )
  }

  readonly failure = computed(() => (this.profile.value || this.loads.busy.value ? null : this.loads.failure.value))
  readonly isBusy = computed(() => this.sending.isBusy.value || this.isUploading.value)
  readonly canSave = computed(() => !this.isBusy.value && this.draft.isChanged.value)

  override hasChanges(): boolean {
    return this.draft.isChanged.peek()
  }

  /** Who goes while it is being saved is gone once it is: what is refused stays to be changed. Who can't wait is asked. */
  override handleBack(): boolean {
    if (this.isLeaving || !this.sending.isBusy.peek()) return false
    this.isLeaving = true
    return true
  }

  /** Always asks the server: nobody may write over what they don't see, and somebody may have looked at a change. */
  load = (): Promise<void> => {
    const read = this.api.profile()
    const kept = read.kept()
    if (kept) this.take(kept.value)
    return this.loads.run(read.ask, this.take)
  }

  refresh = async (): Promise<void> => {
    if (!this.isBusy.peek()) await this.load()
  }

  /** Fills in where the reader is, unless they say so themselves meanwhile. */
  useCurrentLocation = async (): Promise<void> => {
    if (this.isLocating.peek()) return
    const { regionCode, timezone } = this.draft
    const former = regionCode.peek()
    this.isLocating.value = true
    this.placeTrouble.value = null
    try {
      const region = await presentRegion()
      const isKnown = ProfileOptionCatalog.regions.some(({ code }) => code === region)
      if (!isKnown) throw new DevicePlaceFailure('unavailable')
      if (regionCode.peek() !== former) return
      regionCode.value = region
      timezone.value = deviceTimeZone()
    } catch (thrown) {
      if (!(thrown instanceof DevicePlaceFailure)) throw thrown
      developerLog('ProfileEditController', '用户信息页失败：定位', thrown)
      this.placeTrouble.value = thrown.trouble
    } finally {
      this.isLocating.value = false
    }
  }

  save = async (): Promise<void> => {
    if (!this.canSave.peek()) return
    const { displayName, bio } = this.draft.changes.peek()
    if (this.draft.displayName.peek().trim() === '') {
      this.nameError.value = () => texts().displayNameRequired
      return
    }
    if (!ContentTextLimits.fits(displayName ?? '', longestName) || !ContentTextLimits.fits(bio ?? '', longestBio)) {
      this.sending.error.value = () => textNow(VarnelErrorText).contentTooLong
      return
    }
    const isReviewed = displayName !== undefined || bio !== undefined
    if (isReviewed && underReview(this.profile.peek()!).avatar && !(await this.confirmReplacing())) return
    // An answer that was asked for before would bring back what is changed now.
    this.loads.drop()
    const sent = await this.sending.run(this.draft.update)
    const { isLeaving } = this
    this.isLeaving = false
    if (sent?.end !== 'done') return
    this.profile.value = sent.answer
    const review = isReviewed ? sent.answer.pendingChangeRequest?.status : null
    // Words that were turned down at once stay to be changed; the note above says why.
    if (review !== 'rejected') this.draft.fill(sent.answer)
    // New words have taken the place of a picture that somebody was looking at.
    if (isReviewed) this.newAvatarUrl.value = null
    const isWaiting = review === 'pending_review'
    this.outcome.value = review === 'rejected' ? null : isWaiting ? 'submitted' : 'saved'
    if (isLeaving && this.outcome.peek()) this.leave()
  }

  changeAvatar = async (): Promise<void> => {
    if (this.isBusy.peek()) return
    this.avatarError.value = null
    const pending = underReview(this.profile.peek()!)
    if ((pending.displayName || pending.bio) && !(await this.confirmReplacing())) return
    const file = await pickFile(pictures)
    const picture = file && (await navigator.push('/profile/profile-edit/avatar-crop', new AvatarCropArgs(file)))
    if (picture instanceof Uint8Array) await this.upload(picture)
  }

  private take = (profile: UserProfile): void => {
    // What the reader has written meanwhile stays. The rest may have been changed on another device.
    const written = this.draft.changes.peek()
    this.profile.value = profile
    this.draft.fill(profile, written)
  }

  private leave(): void {
    if (this.isClosed) return
    VarnelToast.show(texts()[this.outcome.peek()!])
    // The reader may just be asked whether to go without saving.
    navigator.popUntil(({ controller }) => controller === this)
    navigator.pop()
  }

  private async upload(picture: Uint8Array): Promise<void> {
    this.isUploading.value = true
    this.loads.drop()
    const sent = await sendAgain(() => this.api.uploadAvatar(picture))
    this.isUploading.value = false
    if (sent.end !== 'done') {
      developerLog('ProfileEditController', '用户信息页失败：上传头像', sent.failure)
      this.avatarError.value =
        sent.end === 'unknown'
          ? () => textNow(VarnelSendingText).unsure
          : backendMessageOr(sent.failure, '') || (() => texts().avatarUploadFailed)
      return
    }
    const { publicUrl, changeRequest } = sent.answer
    this.newAvatarUrl.value = publicUrl
    this.outcome.value = changeRequest ? 'submitted' : 'saved'
    // The picture may have taken the place of a change that was being looked at.
    await this.load()
  }

  private async confirmReplacing(): Promise<boolean> {
    const text = texts()
    const isConfirmed = await VarnelSheet.confirm({
      title: text.overwritePending('title'),
      message: text.overwritePending('body'),
      confirmLabel: text.overwritePending('confirm'),
      cancelLabel: text.overwritePending('cancel'),
    })
    return isConfirmed === true
  }
}
