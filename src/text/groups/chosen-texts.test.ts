import { beforeEach, expect, it } from 'vitest'
import { provideTexts } from '../provide-texts'
import { textNow } from '../use-text'
import { VarnelAccountSecurityPageText } from './account/account-security-text'
import { VarnelBooklistDiscussionOpeningText } from './booklist/booklist-discussion-opening-text'
import { VarnelCommentItemText } from './components/comment-item-text'
import { VarnelLanguageText } from './components/language-text'
import { VarnelCreateCenterPageText } from './create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from './create-center/creator-work-detail-text'
import { VarnelNotificationCenterPageText } from './notifications/notification-center-text'
import { PersonalLibraryText } from './own-books/personal-library-text'
import { VarnelFeedbackPageText } from './profile/feedback-text'
import { VarnelPublishFlowPageText } from './publish-flow/publish-flow-text'

beforeEach(() => provideTexts('en'))

it.each([
  [
    'a comment in a known language',
    () => textNow(VarnelCommentItemText).sourceNote('French', true),
    'Written in French',
  ],
  ['a translated comment', () => textNow(VarnelCommentItemText).sourceNote(null, false), 'Translation'],
  [
    'a nameless reader, by the text alone',
    () => {
      const { displayName } = textNow(VarnelCommentItemText)
      return displayName('')
    },
    'A reader',
  ],
  ['a language without a name', () => textNow(VarnelLanguageText).name('eo', 'EO'), 'EO'],
  ['a chapter without a title', () => textNow(PersonalLibraryText).unitLabel('', 7), 'Chapter 7'],
  [
    'a copy-protected book',
    () => textNow(PersonalLibraryText).parseFailed('epub_drm_unsupported'),
    'This book is copy-protected and can’t be imported. Try another one.',
  ],
  ['an unheard-of provider', () => textNow(VarnelAccountSecurityPageText).bindingProvider('Google'), 'Another account'],
  ['a linked chat account', () => textNow(VarnelAccountSecurityPageText).bindingProvider('telegram'), 'Telegram'],
  [
    'a work without language or time',
    () => textNow(VarnelCreateCenterPageText).workMeta('3 chapters', '', ''),
    '3 chapters',
  ],
  [
    'a work without a language',
    () => textNow(VarnelCreateCenterPageText).workMeta('3 chapters', '', 'yesterday'),
    '3 chapters · updated yesterday',
  ],
  [
    'a chapter whose title begins with its number',
    () => textNow(VarnelCreatorWorkDetailPageText).chapterHeading('3', '第三章 渡船'),
    '3. 渡船',
  ],
  [
    'a first chapter whose title begins with its volume',
    () => textNow(VarnelCreatorWorkDetailPageText).chapterHeading('1', '第一卷 第一章 渡船'),
    '1. 第一卷 第一章 渡船',
  ],
  [
    'a group with unread notifications',
    () => textNow(VarnelNotificationCenterPageText).summarySemanticLabel('Replies', 1200, 2),
    'Replies, 1.2K in all, 2 unread',
  ],
  [
    'a passage without a chapter title',
    () => textNow(VarnelFeedbackPageText).correctionHeader('Night Rain', '  ', ' It rained. '),
    'Night Rain: “It rained.”',
  ],
  [
    'a missing illustration',
    () => textNow(VarnelPublishFlowPageText).missingDraftImage(''),
    'A picture is gone. Add it again.',
  ],
  ['an import with nothing left', () => textNow(VarnelPublishFlowPageText).bookAppendNote('done', 0), null],
])('words %s', (_, read, shown) => expect(read()).toBe(shown))

it('tells a booklist’s owner what its discussion still needs', () => {
  const text = textNow(VarnelBooklistDiscussionOpeningText)
  expect(text.threshold('shares', 3, 10, false)).toBe('Shares 3/10, 7 to go')
  expect(text.threshold('items', 12, 10, true)).toBe('Books 12/10, done')
  expect(text.hintFor('notOpen', true)).toBe('Make the booklist public first')
  expect(text.hintFor('closedByOperator', false)).toBe('Make your changes, then ask again')
  expect(text.hintFor('open', false)).toBeNull()
})
