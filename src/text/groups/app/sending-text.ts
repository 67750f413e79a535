import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** What is said of something that the reader has sent, or not sent yet. */
export class VarnelSendingText extends texts('sending', {
  /** No answer has come yet, and we go on asking. */
  checking: plain,
  /** No answer has come. A second press looks first whether it has arrived. */
  unsure: plain,
  /** The reader has changed the text since; the first one has arrived, and the change hasn't been sent. */
  earlierArrived: plain,
  /** A payment of which nobody could say for a day whether it was made. */
  givenUp: plain,
  /** Leads back to what could not be sent. */
  show: plain,
  /** Asked before a page closes on which something was written or chosen that isn't kept. */
  leaveTitle: plain,
  leaveMessage: plain,
  leave: plain,
  stay: plain,
}) {}
