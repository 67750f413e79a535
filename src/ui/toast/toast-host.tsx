import { keyboardInset } from '../../platform/screen'
import styles from './toast-host.module.css'
import { VarnelToast } from './varnel-toast'

/** Stands over the whole app. It is there before any toast, since screen readers only read out what changes. */
export function VarnelToastHost() {
  const toast = VarnelToast.current.value
  return (
    <div
      class={styles.host}
      style={{ '--keyboard': `${keyboardInset.value}px` }}
      data-visible={VarnelToast.isVisible.value}
      role="status"
    >
      {toast && (
        <p key={toast.id} class={styles.panel}>
          {toast.text}
          {toast.action && (
            <button type="button" class={styles.action} onClick={VarnelToast.follow} data-key="toast-action">
              {toast.action.label}
            </button>
          )}
        </p>
      )}
    </div>
  )
}
