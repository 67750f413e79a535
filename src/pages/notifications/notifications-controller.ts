/*
 * Loads the inbox when a page is ready and opens what is tapped on it. The inbox comes from the
 * registry, while `trouble` belongs to the page and holds the last notification that failed to
 * open, so that `retry` knows what to try again.
 */
import { signal } from '@preact/signals'
import type { ReaderNotification } from '../../api/notifications/reader-notification-api'
import { notificationInbox } from '../../common/notifications/notification-inbox'
import { NotificationNavigator } from '../../common/notifications/notification-navigator'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

/**
 * Names the type of notification that each summary group stands for.
 */
export const typeOfGroup = { reply: 'comment', like: 'like', subscription: 'booklist' } as const

/** What led nowhere, and why. */
interface Trouble {
  readonly notification: ReaderNotification
  readonly error: VarnelInlineError
}

/** Any page with notifications to tap. */
export class NotificationsController extends PageController {
  readonly inbox = find(notificationInbox)
  /**
   * Asks at the time of opening whether the page is still there, so it must stay a function and
   * not become a value.
   */
  private readonly navigator = new NotificationNavigator(() => !this.isClosed)
  readonly trouble = signal<Trouble | null>(null)

  protected override onReady(): void {
    void this.inbox.refresh()
  }

  /** False when that failed, which the reader should hear. */
  refresh = (): Promise<boolean> => this.inbox.refresh()

  /** It is read from then on, whether or not there is something behind it. */
  open = async (notification: ReaderNotification): Promise<void> => {
    // Not awaited, so opening doesn't wait for it.
    void this.inbox.markRead([notification])
    this.trouble.value = null
    try {
      await this.navigator.open(notification)
    } catch (thrown) {
      const failure = asFailure(thrown)
      // A closed page has nowhere to show trouble, and an expired session is left without a
      // message here.
      if (this.isClosed || (failure instanceof BackendApiError && failure.isSessionExpired)) return
      // A function, so the text is looked up when the message is shown.
      const error = () => backendMessageOr(failure, textNow(VarnelErrorText).requestFailed)
      this.trouble.value = { notification, error }
    }
  }

  retry = (): void => {
    // Without trouble there is no notification and nothing happens. `open` clears the trouble
    // before it tries again.
    const { notification } = this.trouble.peek() ?? {}
    if (notification) void this.open(notification)
  }
}
