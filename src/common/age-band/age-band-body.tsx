import { useEffect, useRef } from 'preact/hooks'
import type { AgeBandAnswer } from '../../api/auth/age-band'
import { AgeBandStatus } from '../../api/auth/age-band'
import { reducedMotion } from '../../platform/motion-preference'
import { AgeBandText } from '../../text/groups/account/age-band-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelOptionList } from '../../ui/controls/varnel-option-list'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { CheckRow } from '../legal/check-row'
import styles from './age-band-body.module.css'
import type { AgeBandForm } from './age-band-form'
import { PersonalizationNoticeText } from './personalization-notice-text'

interface AgeBandBodyProps {
  readonly form: AgeBandForm
  readonly close: (answer?: AgeBandAnswer) => void
}

/** Asks how old the reader is, and for whatever that answer takes. */
export function AgeBandBody({ form, close }: AgeBandBodyProps) {
  const text = useText(AgeBandText)
  const { mode, options } = form.question
  const labels = { under_16: text.optionUnder16, teen_16_17: text.optionTeen, adult: text.optionAdult, unknown: '' }
  return (
    <div class={styles.sheet} data-key="age-band-sheet">
      <VarnelSheetHeader title={text.title} />
      <div class={styles.scroller}>
        <p class={styles.quiet}>{text.purpose}</p>
        {mode === 'change' && <p class={styles.quiet}>{text.changeHint}</p>}
        {options.length > 0 && (
          <VarnelOptionList
            options={options.map((value) => ({ value, label: labels[value] }))}
            selected={form.selected.value}
            onSelected={(status) => {
              form.selected.value = status
            }}
          />
        )}
        <Conditions form={form} />
      </div>
      <div class={styles.actions}>
        <VarnelButton
          label={text.confirm}
          size="large"
          onPressed={form.canConfirm.value ? () => close(form.answer) : undefined}
          data-key="age-band-confirm"
        />
        {mode === 'ask' && (
          <VarnelButton
            label={text.later}
            variant="bordered"
            size="large"
            onPressed={() => close()}
            data-key="age-band-later"
          />
        )}
      </div>
    </div>
  )
}

/** What the selected age means, and what has to be agreed to for it. */
function Conditions({ form }: { readonly form: AgeBandForm }) {
  const text = useText(AgeBandText)
  const { mode, guestAvailable } = form.question
  const selected = form.selected.value
  const conditions = useRef<HTMLDivElement>(null)
  // What is still to be ticked must not hide below the edge.
  useEffect(() => {
    const behavior = reducedMotion.peek() ? 'instant' : 'smooth'
    if (selected) conditions.current?.lastElementChild?.scrollIntoView({ block: 'nearest', behavior })
  }, [selected])
  return (
    <div ref={conditions} class={styles.conditions}>
      {selected === AgeBandStatus.under16 && <p>{mode === 'create' ? text.under16Create : text.under16Existing}</p>}
      {selected === AgeBandStatus.under16 && mode === 'create' && guestAvailable && <p>{text.under16Guest}</p>}
      {selected === AgeBandStatus.adult && <PersonalizationNoticeText />}
      {form.asksForGuardian.value && (
        <CheckRow
          label={text.guardianConsent}
          value={form.guardianConsent.value}
          onChanged={(value) => {
            form.guardianConsent.value = value
          }}
          data-key="age-band-guardian"
        />
      )}
      {form.asksForTerms.value && (
        <CheckRow
          label={text.terms}
          value={form.termsAccepted.value}
          onChanged={(value) => {
            form.termsAccepted.value = value
          }}
          withPolicies
          data-key="age-band-terms"
        />
      )}
    </div>
  )
}
