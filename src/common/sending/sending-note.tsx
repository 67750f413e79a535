import type { Sending } from './sending'
import styles from './sending-note.module.css'

/** Says below a form why it wasn't sent. Takes its own room, so that no button lies under it. */
export function SendingNote({ sending }: { readonly sending: Pick<Sending<never, unknown>, 'words'> }) {
  const { words } = sending
  return (
    words && (
      <p class={styles.note} role="alert">
        {words}
      </p>
    )
  )
}
