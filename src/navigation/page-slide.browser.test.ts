import { expect, it } from 'vitest'
import { PageSlide } from './page-slide'

it('lets a page leave from where it lies', () => {
  const page = document.createElement('div')
  document.body.append(page)
  void new PageSlide(page, null, 1).run(0)
  const leaving = page.getAnimations()[0]!.effect as KeyframeEffect
  expect(leaving.getKeyframes().map(({ transform }) => transform)).toEqual(['translateX(0%)', 'translateX(100%)'])
})
