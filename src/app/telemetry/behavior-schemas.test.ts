/*
 * Builds events with a fixed id and a fixed time, so that results can be compared exactly, and
 * checks what is kept, what is left out and what turns the whole event into null.
 */
import { describe, expect, it } from 'vitest'
import { BehaviorSchemas, type UncheckedContext } from './behavior-schemas'

const id = '0b9d8a52-6c3e-4f0a-9d61-3f1e6a0c7b11'
const at = new Date(Date.UTC(2026, 0, 2, 3, 4, 5, 6))
const build = (name: string, context: UncheckedContext) => BehaviorSchemas.build(name, context, 'e1', at)

it('tells what the schema lists and nothing else', () => {
  const context = { screen: 'reader', workId: 'no uuid', properties: { referrer: 'home', extra: 1, tab: 'a b' } }
  expect(JSON.stringify(build('screen_view', context))).toBe(
    '{"event_id":"e1","name":"screen_view","occurred_at":"2026-01-02T03:04:05.006Z","screen":"reader","properties":{"referrer":"home"}}',
  )
  // One millisecond above the upper bound is refused, and as the property is optional the event
  // survives, just without a properties key.
  expect(build('app_background', { properties: { foreground_ms: 86_400_001 } })).not.toHaveProperty('properties')
})

describe('an event is dropped', () => {
  it.each<[string, string, UncheckedContext]>([
    ['that nobody knows', 'toString', {}],
    ['without the screen that it needs', 'screen_view', { screen: 'x'.repeat(65) }],
    ['whose work is none', 'work_detail_view', { workId: 'lamp-river' }],
    ['without a required property', 'search_submit', { properties: { q: '  ' } }],
    ['with a number out of range', 'rating_submit', { workId: id, properties: { score: 6 } }],
    ['with a word out of the list', 'share', { properties: { target_type: 'selection_quote' } }],
  ])('%s', (_case, name, context) => {
    expect(build(name, context)).toBeNull()
  })
})

it.each([
  ['search_submit', { q: ` ${'𠮷'.repeat(150)}` }, { q: '𠮷'.repeat(100) }],
  ['collection_subscribe', { subscribed: false }, { subscribed: false }],
  ['rating_submit', { score: 4.0 }, { score: 4 }],
])('%s keeps %o', (name, properties, expected) => {
  // Both ids go with each row, since collection_subscribe needs one and rating_submit the other.
  // In the first row the blank is trimmed and 150 characters, each two UTF-16 units long, become
  // 100.
  expect(build(name, { workId: id, collectionId: id, properties })?.properties).toEqual(expected)
})
