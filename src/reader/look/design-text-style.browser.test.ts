import { expect, it } from 'vitest'
import '../../ui/type/typography.css'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { serifTextStyle, uiTextStyle } from './design-text-style'

function styleOf(font: string) {
  const element = document.createElement('p')
  element.style.font = font
  document.body.append(element)
  const { fontSize, lineHeight } = getComputedStyle(element)
  element.remove()
  return [Number.parseFloat(fontSize), Number.parseFloat(lineHeight)]
}

it('sets the words of a book in a face that has their letters', () => {
  VarnelTypographyState.useTag('zh-Hans')
  expect(serifTextStyle('text1', 700, 'fr').fontFamily).toMatch(/^"Source Serif/)
  expect(serifTextStyle('text1', 700).fontFamily).toMatch(/^"Noto Serif SC/)
})

it.each(['zh-Hans', 'en', 'th'])('says the same as the style sheet: %s', (tag) => {
  VarnelTypographyState.useTag(tag)
  document.documentElement.dataset.lines = VarnelTypographyState.locale.value.lineHeightClass
  const styles = {
    'ui-text4': uiTextStyle('text4', 400),
    'ui-text5': uiTextStyle('text5', 400),
    'ui-text6': uiTextStyle('text6', 400),
    'serif-text1': serifTextStyle('text1', 400),
    'serif-text5': serifTextStyle('text5', 400),
  }
  for (const [name, { fontSize = 0, lineHeight = 0 }] of Object.entries(styles)) {
    const [size, line] = styleOf(`400 var(--${name})`)
    expect(size, name).toBeCloseTo(fontSize, 3)
    expect(line, name).toBeCloseTo(fontSize * lineHeight, 3)
  }
})
