import { expect, it } from 'vitest'
import './typography.css'
import { VarnelTypographyState } from './typography-state'

it('shows no boxes in the interface once letters that the device lacks have come', async () => {
  const label = document.createElement('span')
  label.style.font = 'var(--ui-text4)'
  label.textContent = '开始阅读'
  document.body.append(label)
  VarnelTypographyState.follow()
  // Boxes are narrower.
  await expect.poll(() => label.getBoundingClientRect().width).toBeCloseTo(4 * 14)
})
