import { compact } from '../../placeholders'
import { counted, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Comments on a paragraph or a chapter, with the book's reviews beside them. */
export class VarnelReaderParagraphCommentText extends texts('reader.paragraphComment', {
  title: plain,
  chapterTitle: plain,
  tabChapter: plain,
  tabReview: plain,
  sortHot: plain,
  sortLatest: plain,
  menuWrite: plain,
  inputHint: plain,
  chapterInputHint: plain,
  empty: plain,
  chapterEmpty: plain,
  reviewEmpty: plain,
  writeReview: plain,
  reply: plain,
  anonymous: plain,
  anchorChanged: plain,
  anchorGone: plain,
  orphanedGroup: plural(compact('count')),
  likeSemanticLabel: counted(compact('count')),
  loadFailed: plain,
  reviewLoadFailed: plain,
  likeFailed: plain,
  sendFailed: plain,
  retry: plain,
}) {}
