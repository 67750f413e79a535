import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import styles from './authoring.module.css'
import type { OpenDraft } from './open-draft'

interface DraftNoteProps {
  readonly draft: OpenDraft
  /** Reads the draft again, which this tab writes from now on. */
  readonly onTaken: () => void
}

/** Stands above a draft that another tab has open, or that the device doesn't keep. */
export function DraftNote({ draft, onTaken }: DraftNoteProps) {
  const text = useText(VarnelCreateCenterPageText)
  const isHere = draft.isHere.value
  if (isHere && draft.isKept.value) return null
  return (
    <div class={styles.note} role="status" data-key={isHere ? 'draft-unkept' : 'draft-elsewhere'}>
      <p>{isHere ? text.draftUnkept : text.draftElsewhere}</p>
      {!isHere && (
        <VarnelButton
          label={text.draftTakeOver}
          size="small"
          onPressed={() => void draft.takeOver(onTaken)}
          data-key="draft-take-over"
        />
      )}
    </div>
  )
}
