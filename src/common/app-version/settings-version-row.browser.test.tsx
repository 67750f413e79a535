import { render } from 'preact'
import { expect, it } from 'vitest'
import { SettingsVersionRow } from './settings-version-row'

it('shows the version with its build', async () => {
  const host = document.body.appendChild(document.createElement('div'))
  render(<SettingsVersionRow />, host)
  await expect.poll(() => host.textContent).toMatch(/\d+\.\d+\.\d+ \(\d+\)$/)
})
