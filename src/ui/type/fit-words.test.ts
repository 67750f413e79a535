import { expect, it } from 'vitest'
import { fitWords } from './fit-words'

it.each([
  ['as it is', 8, 'My grandmother’s 很长的书名', 1],
  ['smaller', 7, 'My grandmother’s 很长的书名', 0.9],
  ['as small as can be read, with hyphens,', 5, 'My gra\u00adn\u00add\u00adm\u00ado\u00adt\u00adher’s 很长的书名', 0.7],
])('sets a title %s in lines of %d ems', (_, line, text, share) => {
  const fit = fitWords('My grandmother’s 很长的书名', line)
  expect([fit.text, fit.share.toFixed(1)]).toEqual([text, share.toFixed(1)])
})
