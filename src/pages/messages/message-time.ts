import { VarnelFormat } from '../../text/format'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'

/** When something was said: the clock for today, with the day for all others. */
export function messageTime(time: Date): string {
  const [clock, day] = [VarnelFormat.clockTime(time), VarnelFormat.otherDay(time)]
  return day === null ? clock : useText(DirectMessageText).dayTime({ day, time: clock })
}
