import { expect, it, vi } from 'vitest'
import { ReaderNotification } from '../../api/notifications/reader-notification-api'
import { navigator } from '../../navigation/navigator'
import { blankPage, startTestDevice } from '../test-device'
import { NotificationNavigator } from './notification-navigator'

it('leads to its place also while the server says nothing', async () => {
  await startTestDevice(() => new Promise(() => {}), { '/reader': blankPage })
  const place = { work_id: 'work', chapter_id: 'chapter', paragraph_index: 0, comment_id: 'comment' }
  const notice = ReaderNotification({ destination: { kind: 'work_comments', ...place } })
  void new NotificationNavigator(() => true).open(notice)
  await vi.waitFor(() => expect(navigator.currentRoute).toBe('/reader'), { timeout: 6000 })
})
