import type { Signal } from '@preact/signals'
import { VarnelReaderRetranslationText } from '../../../text/groups/reader/retranslation-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelQuoteCard } from '../../../ui/layout/varnel-quote-card'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import type { ReaderRetranslationTarget } from '../../session/reader-retranslation'
import type { ReaderRetranslationSession } from '../../session/retranslation/retranslation-session'
import styles from '../sheets/reader-sheet.module.css'

interface RetranslationFormProps {
  readonly session: ReaderRetranslationSession
  readonly target: ReaderRetranslationTarget
  readonly wish: Signal<string>
}

/** In which style, and what else the reader wishes for. */
export function RetranslationForm({ session, target, wish }: RetranslationFormProps) {
  const text = useText(VarnelReaderRetranslationText)
  const { maxParagraphs, maxInstructionChars } = session.limits
  return (
    <>
      {target.range.isCut && <p class={styles.label}>{text.truncated(maxParagraphs)}</p>}
      <VarnelQuoteCard quote={target.texts.join('\n')} maxLines={4} />
      <p class={styles.label}>{text.styleLabel}</p>
      <Styles session={session} />
      <VarnelInput
        text={wish}
        hint={text.instructionPlaceholder}
        maxLength={maxInstructionChars}
        maxLines={3}
        textInputAction="done"
        data-key="reader-retranslation-instruction"
      />
    </>
  )
}

function Styles({ session }: { readonly session: ReaderRetranslationSession }) {
  const text = useText(VarnelReaderRetranslationText)
  const offered = session.styles.value?.styles
  if (offered) {
    return (
      <div class={styles.tags}>
        {offered.map(({ key, name }) => (
          <VarnelTag
            key={key}
            label={name}
            selected={key === session.style.value}
            onTap={() => session.selectStyle(key)}
            data-key={`reader-retranslation-style-${key}`}
          />
        ))}
      </div>
    )
  }
  if (!session.haveStylesFailed.value) {
    return (
      <VarnelSkeletonGroup>
        <VarnelSkeleton height={10} />
      </VarnelSkeletonGroup>
    )
  }
  return (
    <div class={`${styles.row} ${styles.small}`}>
      <span>{text.stylesFailed}</span>
      <VarnelButton variant="plain" size="small" label={text.retry} onPressed={() => void session.loadStyles()} />
    </div>
  )
}

interface ComposeActionsProps {
  readonly session: ReaderRetranslationSession
  readonly onSubmit: () => void
}

export function RetranslationComposeActions({ session, onSubmit }: ComposeActionsProps) {
  const text = useText(VarnelReaderRetranslationText)
  const { dailyRounds, roundsUsedToday } = session.limits
  const left = dailyRounds > 0 ? Math.max(dailyRounds - roundsUsedToday, 0) : null
  return (
    <>
      {left !== null && <p class={styles.hint}>{left > 0 ? text.remaining(left) : text.dailyLimitReached}</p>}
      <VarnelButton
        size="large"
        label={text.submit}
        onPressed={left === 0 ? undefined : onSubmit}
        data-key="reader-retranslation-submit"
      />
    </>
  )
}
