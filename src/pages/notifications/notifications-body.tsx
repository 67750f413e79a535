/*
 * Wraps a page of notifications in the states they can be in. Loading shows the ghost and a failed
 * inbox shows a page to retry from, both in place of the children. Otherwise the children stand
 * below pull-to-refresh and, if a tapped notification could not be opened, below a message about
 * that.
 */
import type { ComponentChildren } from 'preact'
import { VarnelInlineError } from '../../text/inline-error'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { NotificationRow, sampleNotification } from './notification-row'
import styles from './notifications-body.module.css'
import type { NotificationsController } from './notifications-controller'

interface NotificationsBodyProps {
  readonly controller: NotificationsController
  readonly text: { readonly loadFailed: string; readonly retry: string }
  /** Stands above the first rows while they are on their way. */
  readonly ghost?: ComponentChildren
  readonly children: ComponentChildren
}

/** What a page of notifications shows, in whatever state they are. */
export function NotificationsBody({ controller, text, ghost, children }: NotificationsBodyProps) {
  // `retry` is called later without the controller, which works because it is an arrow function
  // there. It opens the same notification again, whereas the retry of a failed inbox loads the
  // list.
  const { inbox, trouble, retry } = controller
  if (inbox.isLoading.value) {
    return (
      <VarnelGhost>
        {ghost}
        {Array.from({ length: 8 }, (_, index) => (
          <NotificationRow key={index} notification={sampleNotification} />
        ))}
      </VarnelGhost>
    )
  }
  if (inbox.failure.value) {
    const action = { label: text.retry, onPress: () => void inbox.refresh(), 'data-key': 'list-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={action} />
  }
  // The controller answers with false instead of throwing, and this is where the reader hears of
  // it. The toast needs no room in the page.
  const refresh = async () => {
    if (!(await controller.refresh())) VarnelToast.show(text.loadFailed)
  }
  return (
    <div>
      <PullToRefresh onRefresh={refresh} />
      {trouble.value && (
        <div class={styles.trouble} role="alert">
          <p>{VarnelInlineError.value(trouble.value.error)}</p>
          <VarnelButton label={text.retry} variant="plain" size="small" onPressed={retry} />
        </div>
      )}
      {children}
    </div>
  )
}
