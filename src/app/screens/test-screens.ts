// For unit tests: what the app's pages say and where they lead, without a browser.

import type { Signal } from '@preact/signals'
import { type ComponentChildren, Fragment, h, isValidElement, options, type VNode } from 'preact'
import { renderToString } from 'preact-render-to-string'
import { expect, vi } from 'vitest'
import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { blankPage, signInTestReader } from '../../common/test-device'
import { navigator } from '../../navigation/navigator'
import { openReader, startReaderDevice } from '../../reader/session/test-reader'
import { pageFiles } from '../page-files'

// The words of the reader are laid out by a browser.
const pages = { ...pageFiles, '/reader': blankPage }

/** The app as the reader has it whom every local server knows. */
export async function startScreens(fetch: (request: Request) => Promise<Response>): Promise<void> {
  vi.stubGlobal('location', { href: 'https://app.test/' })
  vi.stubGlobal('CSS', { supports: () => true })
  await signInTestReader(await startReaderDevice(fetch, undefined, pages))
}

type Content = () => ComponentChildren
const inFront: Content = () => navigator.top.value?.content.value?.()
const draw = (content: Content) => renderToString(h(Fragment, null, h(content, null)))
const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim()

/** What stands there, from its top to its end; then what its fields hold, and what is only read out. */
function wordsOf(content: Content): string {
  const html = draw(content)
  const unseen = [...html.matchAll(/ (?:value|aria-label)="([^"]*)"/g)].map(([, words = '']) => words)
  return [html.replace(/<[^>]*>/g, ' '), ...unseen].map(oneLine).join('\n')
}

/** Waits until the page or sheet in front says so. */
export const says = (expected: string, content = inFront) =>
  vi.waitFor(() => expect(wordsOf(content)).toContain(expected))

type Part = VNode<Record<string, unknown>>

/** Waits for a part of what is in front, and gives what it was made with. */
function propsOf(name: string, isMeant: (part: Part) => boolean, later = 0): Promise<Part['props']> {
  return vi.waitFor(() => {
    const parts: Part[] = []
    const { vnode: former } = options
    options.vnode = (part) => {
      parts.push(part as Part)
      former?.(part)
    }
    try {
      draw(inFront)
    } finally {
      options.vnode = former
    }
    const found = parts.filter(isMeant)[later]
    if (!found) throw new Error(`Nothing is called ${name}`)
    return found.props
  })
}

const textIn = (content: unknown): string => {
  if (Array.isArray(content)) return content.map(textIn).join('')
  return isValidElement(content) ? textIn(content.props.children) : typeof content === 'string' ? content : ''
}

/** Presses a button there that has this key or says this, or whose name begins so: the first one, or that many later. */
export async function tap(name: string, later = 0): Promise<void> {
  const isMeant = ({ type, props }: Part) =>
    type === 'button' &&
    !props.disabled &&
    (props['data-key'] === name || textIn(props.children) === name || `${props['aria-label']}`.startsWith(name))
  const { onClick } = await propsOf(name, isMeant, later)
  ;(onClick as () => void)()
}

/** Writes into the field with this key. */
export async function write(key: string, words: string): Promise<void> {
  const { text } = await propsOf(key, ({ props }) => props['data-key'] === key && 'text' in props)
  ;(text as Signal<string>).value = words
}

/** Waits until the reader was opened, and reads on from these words. */
export async function readsFrom(words: string): Promise<void> {
  const { workId, options } = await vi.waitFor(() => {
    const { name, args } = navigator.top.value!
    expect(name).toBe('/reader')
    return args as ReaderRouteArgs
  })
  const { pages } = openReader(workId, options).core
  await vi.waitFor(() => {
    const { paragraphIndex, charStart } = pages.position.value!.anchor
    expect(pages.chapter.value!.paragraphs[paragraphIndex]!.body.slice(charStart)).toMatch(words)
  })
}
