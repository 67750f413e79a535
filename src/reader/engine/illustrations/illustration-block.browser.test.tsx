import { render } from 'preact'
import { afterEach, expect, it } from 'vitest'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { Failure } from '../../../platform/failure'
import { ReaderIllustrationBlock, ReaderIllustrationScope } from './illustration-block'

const host = document.body.appendChild(document.createElement('div'))
afterEach(() => render(null, host))

const illustration: ReaderIllustration = { sha256: 'a1', alt: 'A press', width: 40, height: 30, url: null }
const picture = new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"/>'], {
  type: 'image/svg+xml',
})

class Damaged extends Failure {}

it('shows pictures that come with the book, and an empty frame for those that don’t', async () => {
  const pictures: Record<string, () => Promise<Blob>> = {
    a1: async () => picture,
    c3: () => Promise.reject(new Damaged('no picture')),
  }
  const known = ({ sha256 }: ReaderIllustration) => pictures[sha256]?.() ?? null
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
  await expect.poll(() => host.querySelector('svg')).toBeNull()
  for (const sha256 of ['b2', 'c3']) {
    show(illustration)
    await expect.poll(() => image()?.naturalWidth).toBe(40)
    show({ ...illustration, sha256 })
    await expect.poll(image).toBeNull()
  }
  expect(host.querySelector('[role=img]')?.ariaLabel).toBe('A press')
})
