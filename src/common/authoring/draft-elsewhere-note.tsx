import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import styles from './authoring.module.css'
import type { OpenDraft } from './open-draft'

interface DraftElsewhereNoteProps {
  readonly draft: OpenDraft
  /** Reads the draft again, which this tab writes from now on. */
  readonly onTaken: () => void
}

/** Stands above a draft that another tab has open. */
export function DraftElsewhereNote({ draft, onTaken }: DraftElsewhereNoteProps) {
  const text = useText(VarnelCreateCenterPageText)
  if (draft.isHere.value) return null
  return (
    <div class={styles.elsewhere} role="status" data-key="draft-elsewhere">
      <p>{text.draftElsewhere}</p>
      <VarnelButton
        label={text.draftTakeOver}
        size="small"
        onPressed={() => void draft.takeOver(onTaken)}
        data-key="draft-take-over"
      />
    </div>
  )
}
