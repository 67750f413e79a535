import { render } from 'preact'
import { afterEach, expect, it } from 'vitest'
import '../theme/theme'
import { VarnelIcon, type VarnelIconProps } from './varnel-icon'

const host = document.body.appendChild(document.createElement('div'))
afterEach(() => render(null, host))

function paintedColors(props: Omit<VarnelIconProps, 'size'>) {
  document.documentElement.dataset.theme = 'dark'
  render(<VarnelIcon size={24} {...props} />, host)
  return new Set([...host.querySelectorAll('path')].map((path) => getComputedStyle(path).stroke))
}

const darkInk = 'rgb(236, 228, 214)'
const darkAccent = 'rgb(228, 138, 85)'
const red = 'rgb(255, 0, 0)'

it.each<[string, Omit<VarnelIconProps, 'size'>, string[]]>([
  ['takes both theme colours by itself', { name: 'bell', state: 'active' }, [darkAccent, darkInk]],
  ['is one flat colour when only a colour is given', { name: 'bell', state: 'active', color: 'red' }, [red]],
  ['is drawn active when an accent colour is given', { name: 'bell', accentColor: 'red' }, [red, darkInk]],
  ['keeps the colours of a house mark in the dark', { name: 'verified' }, ['rgb(217, 119, 66)']],
])('%s', (_what, props, colors) => expect(paintedColors(props)).toEqual(new Set(colors)))
