import { expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer } from '../../../server/local-server'
import { FeedbackArgs } from '../../common/route-arguments/settings-routes'
import { navigator } from '../../navigation/navigator'
import { openReader, startReaderDevice, until } from './test-reader'

it('names the place of words that a reader wants corrected', async () => {
  const book = works().find(({ access, translations }) => access === 'free' && !translations)!
  await startReaderDevice(createLocalServer().fetch)
  const reader = openReader(book.id)
  await until(() => expect(reader.core.chapter.value).not.toBeNull())
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
  const { chapterId, title } = reader.core.chapter.value!
  reader.highlights.correct(chapterId, ' the lamp that was out ', { isTranslation: true })
  const message = expect.stringMatching(new RegExp(`${book.title}.*${title}.*“the lamp that was out”`))
  expect(push).toHaveBeenCalledExactlyOnceWith('/profile/feedback', new FeedbackArgs('translation', message))
})
