import { AgeBandStatus } from '../../api/auth/age-band'
import type { AgeBandAnswer } from '../../api/auth/age-band-answer'
import { AgeBandText } from '../../text/groups/account/age-band-text'
import { LegalText } from '../../text/groups/account/legal-text'
import { useText } from '../../text/use-text'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { AgeBandBody } from './age-band-body'
import { AgeBandForm, type AgeBandQuestion } from './age-band-form'
import { NoticeBody } from './notice-body'
import { PersonalizationNoticeText } from './personalization-notice-text'

export type PersonalizationNoticeAction = 'acknowledge' | 'openSettings'

export const ageBandChoices: readonly AgeBandStatus[] = [AgeBandStatus.under16, AgeBandStatus.teen, AgeBandStatus.adult]

const padding = '32px 20px 20px'

/** Every sheet that has to do with the reader's age. Each answers with nothing when the reader dismisses it. */
export const AgeBandSheet = {
  show({ options = ageBandChoices, ...question }: Partial<AgeBandQuestion> & Pick<AgeBandQuestion, 'mode'>) {
    const form = new AgeBandForm({ ...question, options })
    return VarnelSheet.show<AgeBandAnswer>(({ close }) => <AgeBandBody form={form} close={close} />, { padding })
  },

  /** The account is too young and has been signed out. */
  showRestricted: () => VarnelSheet.show(RestrictedNotice, { padding }),

  showPersonalizationNotice: () => VarnelSheet.show<PersonalizationNoticeAction>(PersonalizationNotice, { padding }),

  /** True when the reader wants recommendations to follow their taste. */
  confirmPersonalizationNotice: () => VarnelSheet.show<true>(PersonalizationConfirmation, { padding }),
}

function RestrictedNotice({ close }: SheetContentProps<void>) {
  const text = useText(AgeBandText)
  return (
    <NoticeBody title={text.title} primary={{ label: text.gotIt, act: close }} data-key="age-band-restricted">
      {text.restricted}
    </NoticeBody>
  )
}

function PersonalizationNotice({ close }: SheetContentProps<PersonalizationNoticeAction>) {
  const text = useText(AgeBandText)
  return (
    <NoticeBody
      title={text.noticeTitle}
      primary={{ label: text.gotIt, act: () => close('acknowledge') }}
      secondary={{ label: text.noticeSettings, act: () => close('openSettings') }}
    >
      <PersonalizationNoticeText />
    </NoticeBody>
  )
}

function PersonalizationConfirmation({ close }: SheetContentProps<true>) {
  const text = useText(AgeBandText)
  return (
    <NoticeBody
      title={text.noticeTitle}
      primary={{ label: text.noticeEnable, act: () => close(true) }}
      secondary={{ label: useText(LegalText).cancel, act: () => close() }}
      data-key="personalization-notice-sheet"
    >
      <PersonalizationNoticeText />
    </NoticeBody>
  )
}
