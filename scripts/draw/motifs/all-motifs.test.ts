/*
 * Checks that words lead to motifs without clashes and in the right order.
 */
import { expect, it } from 'vitest'
import { motifs, motifsIn } from './all-motifs.ts'

it('knows of every word which one motif it calls', () => {
  // The set keeps a motif that lists its own name from counting as a clash with itself.
  const words = Object.entries(motifs).flatMap(([name, { words }]) => [...new Set([name, ...words.split(' ')])])
  expect(words.filter((word, index) => words.indexOf(word) !== index)).toEqual([])
})

it('finds the motifs of an idea in the order of its words, each once', () => {
  const found = motifsIn('A ferryman’s lantern on a night river; the oil-lamp, two lanterns')
  expect(found).toEqual([motifs.ferry, motifs.lantern, motifs.river, motifs.lamp])
})
