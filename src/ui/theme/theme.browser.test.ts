import { expect, it } from 'vitest'
import { VarnelTheme } from './theme'

it('goes back to the colours that were there when a choice is taken back before they have changed', async () => {
  VarnelTheme.use('light')
  VarnelTheme.use('dark')
  VarnelTheme.use('light')
  await document.startViewTransition().finished
  expect(document.documentElement.dataset.theme).toBe('light')
})
