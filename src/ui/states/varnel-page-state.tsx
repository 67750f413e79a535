import { VarnelButton } from '../controls/varnel-button'
import { SceneDrawing, type SceneDrawingName } from '../drawings/scene-drawing'
import styles from './varnel-page-state.module.css'

export interface VarnelPageStateProps {
  /** May be left out of a compact state. */
  readonly drawing?: SceneDrawingName
  readonly title: string
  readonly message?: string
  /** The way on: try again, sign in, find something to read. */
  readonly action?: { readonly label: string; readonly onPress: () => void; readonly 'data-key'?: string }
  /** For the inside of cards and sheets. */
  readonly compact?: boolean
}

/** Stands where content would: nothing there yet, not to be had, or only for readers with an account. */
export const VarnelPageState = ({ drawing, title, message, action, compact = false }: VarnelPageStateProps) => (
  <div class={compact ? `${styles.state} ${styles.compact}` : styles.state}>
    {drawing && <SceneDrawing name={drawing} width={compact ? 96 : 176} />}
    <div class={styles.words} role="status">
      <p class={styles.title}>{title}</p>
      {message && <p class={styles.message}>{message}</p>}
    </div>
    {action && (
      <VarnelButton
        label={action.label}
        onPressed={action.onPress}
        variant={compact ? 'bordered' : 'filled'}
        size={compact ? 'small' : 'medium'}
        data-key={action['data-key']}
      />
    )}
  </div>
)
