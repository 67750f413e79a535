import { render } from 'preact'
import { afterEach, expect, it } from 'vitest'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { ReaderIllustrationBlock } from './illustration-block'
import { ReaderIllustrationScope } from './illustration-scope'

const host = document.body.appendChild(document.createElement('div'))
afterEach(() => render(null, host))

const illustration: ReaderIllustration = { sha256: 'a1', alt: 'A press', width: 40, height: 30, url: null }
const picture = new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"/>'], {
  type: 'image/svg+xml',
})

it('shows pictures that come with the book, and an empty frame for those that don’t', async () => {
  const known = (wanted: ReaderIllustration) => (wanted.sha256 === 'a1' ? Promise.resolve(picture) : null)
  const show = (shown: ReaderIllustration) =>
    render(
      <ReaderIllustrationScope value={known}>
        <ReaderIllustrationBlock illustration={shown} height={30} fit="contain" />
      </ReaderIllustrationScope>,
      host,
    )
  const image = () => host.querySelector('img')
  show(illustration)
  expect(host.querySelector('svg')).not.toBeNull()
  await expect.poll(() => image()?.naturalWidth).toBe(40)
  await expect.poll(() => host.querySelector('svg')).toBeNull()
  show({ ...illustration, sha256: 'b2' })
  await expect.poll(image).toBeNull()
  expect(host.querySelector('[role=img]')?.ariaLabel).toBe('A press')
})
