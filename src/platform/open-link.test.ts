import { afterEach, expect, it, vi } from 'vitest'
import { LinkFailure, openLink } from './open-link'

const open = vi.fn()
vi.stubGlobal('window', { open })
afterEach(() => open.mockReset())

it.each([
  'javascript:alert(1)',
  'data:text/html,x',
  'file:///etc/passwd',
  'mailto:a@b.example',
  '/library',
  'https://',
  '',
])('refuses %j', async (address) => {
  await expect(openLink(address)).rejects.toThrow(LinkFailure)
  expect(open).not.toHaveBeenCalled()
})

it('cuts the opened page off from this one, and tells when the browser opened none', async () => {
  const page = { opener: {} }
  open.mockReturnValueOnce(page).mockReturnValueOnce(null)
  await openLink('https://a.example/x')
  expect(page.opener).toBeNull()
  await expect(openLink('https://a.example/x')).rejects.toThrow(LinkFailure)
})
