import type { ComponentChildren } from 'preact'
import { useContext } from 'preact/hooks'
import type { AgeBandAnswer } from '../../api/auth/age-band'
import { AgeBandStatus } from '../../api/auth/age-band'
import { AgeBandText } from '../../text/groups/account/age-band-text'
import { LegalText } from '../../text/groups/account/legal-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { AgeBandBody } from './age-band-body'
import { AgeBandForm, type AgeBandQuestion } from './age-band-form'
import styles from './age-band-sheet.module.css'
import { PersonalizationNoticeText } from './personalization-notice-text'

export type PersonalizationNoticeAction = 'acknowledge' | 'openSettings'

export const ageBandChoices: readonly AgeBandStatus[] = [AgeBandStatus.under16, AgeBandStatus.teen, AgeBandStatus.adult]

const padding = '32px 20px 20px'

/** Every sheet that has to do with the reader's age. Each gives nothing when the reader dismisses it. */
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

interface NoticeAction {
  readonly label: string
  readonly act: () => void
}

interface NoticeBodyProps {
  readonly title: string
  readonly children: ComponentChildren
  readonly primary: NoticeAction
  readonly secondary?: NoticeAction
  readonly 'data-key'?: string
}

/** A text that wants to be read, and what can be said to it. */
const NoticeBody = ({ title, children, primary, secondary, ...rest }: NoticeBodyProps) => (
  <div class={styles.notice} data-key={rest['data-key']}>
    <h2 id={useContext(SheetTitleId)} class={styles.title}>
      {title}
    </h2>
    <div class={styles.text}>{children}</div>
    <div class={styles.actions}>
      <VarnelButton label={primary.label} onPressed={primary.act} size="large" />
      {secondary && <VarnelButton label={secondary.label} onPressed={secondary.act} variant="bordered" size="large" />}
    </div>
  </div>
)
