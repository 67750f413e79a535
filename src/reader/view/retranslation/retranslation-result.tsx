import { VarnelReaderRetranslationText } from '../../../text/groups/reader/retranslation-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import type { ReaderRetranslationSession } from '../../session/retranslation/retranslation-session'
import styles from '../sheets/reader-sheet.module.css'

interface RetranslationResultProps {
  readonly session: ReaderRetranslationSession
}

/** The new texts beside those that they would replace. */
export function RetranslationResult({ session }: RetranslationResultProps) {
  const text = useText(VarnelReaderRetranslationText)
  const { rounds = [], shown } = session.flow.value ?? {}
  if (!shown) return null
  return (
    <>
      {rounds.length > 1 && (
        <div class={styles.tags}>
          {rounds.map((round, position) => (
            <VarnelTag
              key={round.variantId}
              label={text.round({ round: round.roundNo })}
              selected={round === shown}
              onTap={() => session.showRound(round)}
              data-key={`reader-retranslation-round-${position}`}
            />
          ))}
        </div>
      )}
      {session.isAdopted(shown) && <p class={styles.label}>{text.adopted}</p>}
      {shown.paragraphs.map((paragraph, index) => {
        const former = shown.baseParagraphs[index]
        if (former === paragraph) return null
        return (
          <div key={index} class={styles.form}>
            {former !== undefined && (
              <>
                <p class={styles.small}>{text.current}</p>
                <p class={styles.former}>{former}</p>
              </>
            )}
            <p class={styles.small}>{text.newTranslation}</p>
            <p class={styles.text} data-key={`reader-retranslation-new-${index}`}>
              {paragraph}
            </p>
          </div>
        )
      })}
    </>
  )
}

interface ResultActionsProps extends RetranslationResultProps {
  readonly onDiscard: () => void
  readonly onAdopt?: () => void
  readonly onRestore?: () => void
}

export function RetranslationResultActions({ session, onDiscard, onAdopt, onRestore }: ResultActionsProps) {
  const text = useText(VarnelReaderRetranslationText)
  const shown = session.flow.value?.shown
  const isBusy = session.isChoosing.value
  if (shown && session.isAdopted(shown)) {
    return (
      <VarnelButton
        variant="bordered"
        size="large"
        label={text.restore}
        loading={isBusy}
        onPressed={isBusy ? undefined : onRestore}
        data-key="reader-retranslation-restore"
      />
    )
  }
  return (
    <div class={styles.actions}>
      <VarnelButton
        variant="bordered"
        size="large"
        expand={false}
        label={text.discard}
        onPressed={isBusy ? undefined : onDiscard}
      />
      {onAdopt && (
        <VarnelButton
          size="large"
          expand={false}
          label={text.adopt}
          loading={isBusy}
          onPressed={isBusy ? undefined : onAdopt}
          data-key="reader-retranslation-adopt"
        />
      )}
    </div>
  )
}
