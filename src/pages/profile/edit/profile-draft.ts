import { computed, type Signal, signal } from '@preact/signals'
import { ProfileGender, type UserProfile } from '../../../api/profile/user-profile'
import type { UserProfileUpdate } from '../../../api/profile/user-profile-api'

/** What of an earlier change somebody still looks at, before others see it. */
export function underReview(profile: UserProfile) {
  const request = profile.pendingChangeRequest
  const has = (field: string, requested: string | null) =>
    request?.status === 'pending_review' && (request.changeFields.includes(field) || Boolean(requested))
  return {
    displayName: has('display_name', request?.requestedDisplayName ?? null),
    bio: has('bio', request?.requestedBio ?? null),
    avatar: has('avatar', request?.requestedAvatarUrl ?? null),
  }
}

/** The profile as its owner wants it, including what is still being looked at. */
function wantedBy(profile: UserProfile) {
  const { displayName, bio } = underReview(profile)
  const request = profile.pendingChangeRequest!
  return {
    displayName: displayName ? request.requestedDisplayName : profile.displayName,
    bio: bio ? request.requestedBio : profile.bio,
  }
}

/** Leaves a space or a new line at the end to who is about to write behind it. */
function follow(field: Signal<string>, text: string): void {
  if (field.peek().trim() !== text.trim()) field.value = text
}

/** What the reader makes of their profile before they save it. */
export class ProfileDraft {
  readonly displayName = signal('')
  readonly bio = signal('')
  readonly regionCode = signal('')
  readonly timezone = signal('')
  readonly birthDate = signal<Date | null>(null)
  readonly gender = signal<ProfileGender>(ProfileGender.unknown)

  constructor(private readonly profile: Signal<UserProfile | null>) {}

  /** Only what differs from the profile. */
  readonly changes = computed((): UserProfileUpdate => {
    const profile = this.profile.value
    if (!profile) return {}
    const wanted = wantedBy(profile)
    const [displayName, bio] = [this.displayName.value.trim(), this.bio.value.trim()]
    const birthDate = this.birthDate.value
    return {
      ...(displayName !== wanted.displayName.trim() && { displayName }),
      ...(bio !== wanted.bio.trim() && { bio }),
      ...(this.regionCode.value !== profile.regionCode && { regionCode: this.regionCode.value }),
      ...(this.timezone.value !== profile.timezone && { timezone: this.timezone.value }),
      ...(birthDate && birthDate.getTime() !== profile.birthDate?.getTime() && { birthDate }),
      ...(this.gender.value !== profile.gender && { gender: this.gender.value }),
    }
  })

  readonly isChanged = computed(() => Object.keys(this.changes.value).length > 0)

  /** A new change takes the place of one that is being looked at: what of that one still holds comes with it. */
  get update(): UserProfileUpdate {
    const [profile, changes] = [this.profile.peek()!, this.changes.peek()]
    const pending = underReview(profile)
    const isReviewed = changes.displayName !== undefined || changes.bio !== undefined
    return {
      ...(isReviewed && pending.displayName && { displayName: this.displayName.peek().trim() }),
      ...(isReviewed && pending.bio && { bio: this.bio.peek().trim() }),
      ...changes,
    }
  }

  /** Follows the profile, but for what the reader has written. */
  fill(profile: UserProfile, written: UserProfileUpdate = {}): void {
    const { displayName, bio } = wantedBy(profile)
    if (written.displayName === undefined) follow(this.displayName, displayName)
    if (written.bio === undefined) follow(this.bio, bio)
    if (written.regionCode === undefined) this.regionCode.value = profile.regionCode
    if (written.timezone === undefined) this.timezone.value = profile.timezone
    if (written.birthDate === undefined) this.birthDate.value = profile.birthDate
    if (written.gender === undefined) this.gender.value = profile.gender
  }
}
