import { expect, it } from 'vitest'
import { PageController } from './page-controller'

it('ends what it started when it closes, the last one first, and at once what is begun after that', () => {
  const ended: string[] = []
  const controller = new PageController()
  controller.onClose(() => ended.push('first'))
  controller.onClose(() => ended.push('second'))
  controller.close()
  controller.onClose(() => ended.push('late'))
  expect(ended).toEqual(['second', 'first', 'late'])
})
