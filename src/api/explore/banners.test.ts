import { expect, it } from 'vitest'
import { ExploreBanner, ExploreBannerListResponse } from './banners'

const banner = (fields: object) => ExploreBanner({ banner_id: 'b', title: 'T', ...fields })
const solid = { type: 'solid', colors: ['#112233'] }

it('leaves out what it cannot use of a layout, and keeps each number within its bounds', () => {
  const { layout } = banner({
    layout: {
      version: '1',
      background: {
        type: 'gradient',
        colors: ['#112233', 'red', '#44556677', '#ffffff', '#000000'],
        direction: 'to_left',
        scrim: 9,
      },
      foregrounds: [{ image_url: 'http://a.test/1.png' }, { image_url: 'asset:assets/a.png', height_ratio: 3 }],
      texts: [
        { role: 'cta', text: 'Go', color: '#ffffff', fill: '#000000', max_lines: 3 },
        { role: 'title', text: ' First ', color: '#ffffff', max_lines: 9 },
        { role: 'title', text: 'Second', color: '#ffffff' },
        { role: 'constructor', text: 'No', color: '#ffffff' },
      ],
      text_block: { anchor: 'constructor', width_ratio: 0.1 },
      ribbon: { text: 'New', color: 'Ink' },
    },
  })
  expect(layout?.background).toMatchObject({ colors: ['#112233', '#44556677', '#ffffff'], beginX: 1, scrim: 0.6 })
  expect(layout?.foregrounds).toMatchObject([{ imageUrl: 'asset:assets/a.png', heightRatio: 1.2, anchor: { x: 1 } }])
  expect(layout?.texts.map(({ text, maxLines }) => [text, maxLines])).toEqual([
    ['First', 3],
    ['Go', 1],
  ])
  expect([layout?.textBlock.widthRatio, layout?.textBlock.anchor.x, layout?.ribbon?.style]).toEqual([0.3, -1, 'ember'])
})

it.each([
  ['another version', { version: 2, background: solid }],
  ['a picture over an open connection', { background: { type: 'image', image_url: 'http://a.test/1.png' } }],
  ['no colour', { background: { type: 'solid', colors: ['blue'] } }],
])('shows title and subtitle alone for a layout with %s', (_, layout) => {
  expect([banner({ layout }).layout, banner({ layout }).title]).toEqual([null, 'T'])
})

it('leads only where it is safe to go', () => {
  const target = (it: object) => banner({ target: it }).target
  expect(target({ type: 'work', id: ' w1 ' })).toEqual({ type: 'work', id: 'w1' })
  expect(target({ type: 'url', url: ' https://a.test/x ' })).toEqual({ type: 'url', url: 'https://a.test/x' })
  for (const url of ['http://a.test', 'https://', 'javascript:alert(1)'])
    expect(target({ type: 'url', url })).toBeNull()
})

it('can be closed unless the layout says otherwise', () => {
  const dismiss = (it: object) => banner({ layout: { background: solid, dismiss: it } }).dismiss
  expect(banner({}).dismiss).toEqual({ size: 'm', anchor: null })
  expect(dismiss({ enabled: 'no' })).toBeNull()
  expect(dismiss({ anchor: ' bottom_left ', size: 'l' })).toEqual({ size: 'l', anchor: { x: -1, y: 1 } })
  expect(dismiss({ anchor: 'somewhere' })?.anchor).toEqual({ x: 1, y: -1 })
  const newer = { version: 2, background: solid, dismiss: { enabled: false } }
  expect(banner({ layout: newer }).dismiss).toEqual({ size: 'm', anchor: null })
})

it('keeps the banners that can be told apart', () => {
  const items = [{ banner_id: 'a', title: ' ' }, { title: 'T' }, { banner_id: 'b', title: 'T' }]
  const answer = ExploreBannerListResponse({ items, visible: 'false' })
  expect([answer.items.map(({ id }) => id), answer.isVisible]).toEqual([['b'], true])
})
