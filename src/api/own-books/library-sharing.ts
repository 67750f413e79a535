import { date, flag, int, type ModelOf, model, objectOrNull, objects, text, textOrNull } from '../../core/model'

export const PersonalLibraryShareRecipient = model({
  shareId: text('share_id'),
  displayName: text('display_name'),
  createdAt: date('created_at'),
})
export interface PersonalLibraryShareRecipient extends ModelOf<typeof PersonalLibraryShareRecipient> {}

export const PersonalLibraryShareInvite = model(
  {
    inviteId: text('invite_id'),
    maxUses: int('max_uses'),
    usedCount: int('used_count'),
    token: textOrNull('token'),
    shareUrl: textOrNull('share_url'),
    expiresAt: date('expires_at'),
  },
  {
    /** What its owner sends to somebody; only the answer that made the invite has it. */
    code: ({ shareUrl, token }) => shareUrl ?? token,
  },
)
export interface PersonalLibraryShareInvite extends ModelOf<typeof PersonalLibraryShareInvite> {}

/** Whether somebody could still accept it. */
export const isUsableInvite = (invite: PersonalLibraryShareInvite, now: Date): boolean =>
  invite.inviteId !== '' && invite.usedCount < invite.maxUses && (!invite.expiresAt || invite.expiresAt > now)

/** With whom a book is shared, as its owner sees it. */
export const PersonalLibraryShares = model({
  sharingEnabled: flag('sharing_enabled'),
  sharingBlocked: flag('sharing_blocked'),
  sharingSuspended: flag('sharing_suspended'),
  maxRecipients: int('max_recipients'),
  recipients: objects('recipients', PersonalLibraryShareRecipient),
  activeInvite: objectOrNull('active_invite', PersonalLibraryShareInvite),
})
export interface PersonalLibraryShares extends ModelOf<typeof PersonalLibraryShares> {}
