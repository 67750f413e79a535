import { compact } from '../../placeholders'
import { counted, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** A comment wherever it stands: under a paragraph, a book, a post or an essay. */
export class VarnelCommentItemText extends texts('components.comment', {
  anonymous: plain,
  /** For whoever wrote the comment that is answered; it has to say that they needn't be the book's author. */
  badgeAuthor: plain,
  badgeSelf: plain,
  /** Between two names: Anna, to Ben. */
  replyConnector: plain,
  moreActions: plain,
  retry: plain,
  back: plain,
  send: plain,
  sendFailed: plain,
  reply: plain,
  replyHint: format('name'),
  cancelReply: plain,
  replyBar: plural(compact('count')),
  pendingRepliesBar: plain,
  repliesTitle: plain,
  repliesEmpty: plain,
  repliesLoadFailed: plain,
  likeSemanticLabel: counted(compact('count')),
  edited: plain,
  timeEdited: format('time'),
  edit: plain,
  editTitle: plain,
  editHint: plain,
  editCounter: format('current', 'max'),
  editSave: plain,
  editCancel: plain,
  editFailed: plain,
  delete: plain,
  deleteConfirmTitle: plain,
  deleteConfirmMessage: plain,
  deleteCancel: plain,
  deleteFailed: plain,
  submittedPending: plain,
  submittedRejected: plain,
  reviewPending: plain,
  reviewPendingNotice: plain,
  reviewRejected: plain,
  reviewRejectedNotice: plain,
  reviewRejectedPolicyNotice: plain,
  editPendingBadge: plain,
  editPendingNotice: plain,
  editRejectedBadge: plain,
  editRejectedNotice: plain,
  editRejectedPolicyNotice: plain,
  showOriginal: plain,
  showTranslation: plain,
  originalIn: format('language'),
  originalNote: plain,
  translatedFrom: format('language'),
  translatedNote: plain,
}) {
  displayName(name: string): string {
    return name || this.anonymous
  }
  /** Tells in which language the comment is shown; the language may be unknown. */
  sourceNote(language: string | null, showsOriginal: boolean): string {
    if (!language) return showsOriginal ? this.originalNote : this.translatedNote
    return showsOriginal ? this.originalIn({ language }) : this.translatedFrom({ language })
  }
}
