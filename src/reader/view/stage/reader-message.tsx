import { VarnelButton } from '../../../ui/controls/varnel-button'
import { SceneDrawing } from '../../../ui/drawings/scene-drawing'
import styles from './stage.module.css'

interface Action {
  readonly label: string
  readonly onPress: () => void
}

export interface ReaderActionsProps {
  readonly action?: Action | null
  readonly secondary?: Action | null
  /** What was asked for is on its way. */
  readonly isBusy?: boolean
}

/** In the colours of the page that they stand on. */
const surface = { foreground: 'var(--reader-text-primary)', line: 'var(--reader-border)' }

export const ReaderActions = ({ action, secondary, isBusy = false }: ReaderActionsProps) => (
  <div class={styles.actions}>
    {action && (
      <VarnelButton
        label={action.label}
        onPressed={action.onPress}
        loading={isBusy}
        variant="bordered"
        size="small"
        surface={surface}
        data-key="reader-action"
      />
    )}
    {secondary && (
      <VarnelButton
        label={secondary.label}
        onPressed={isBusy ? undefined : secondary.onPress}
        variant="bordered"
        size="small"
        surface={surface}
        data-key="reader-secondary-action"
      />
    )}
  </div>
)

/** Says in the place of a text why there is none, and what can be done. */
export const ReaderMessage = ({ message, ...actions }: ReaderActionsProps & { readonly message: string }) => (
  <div class={styles.message}>
    <SceneDrawing name="lamp" width={144} />
    <p role="status">{message}</p>
    <ReaderActions {...actions} />
  </div>
)
