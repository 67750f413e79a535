import { expect, it } from 'vitest'
import { spokenLanguages } from '../src/text/i18n-service'
import { dataOf } from './library/files'
import { taxonomy } from './library/taxonomy'
import { createLocalServer } from './local-server'
import { messages } from './refusal'

it.each(spokenLanguages.filter((tag) => !['en', 'zh-Hans'].includes(tag)))('has its words in %s', (tag) => {
  const words = dataOf<Record<string, string>>('words', `${tag}.json`) ?? {}
  const named = Object.values(taxonomy()).flatMap((names) => Object.values(names))
  const needed = [...Object.values(messages), ...named].map(([, english]) => english)
  expect(needed.filter((english) => !words[english])).toEqual([])
})

it('refuses in the language that the reader has chosen', async () => {
  const refused = async (language: string) => {
    const headers = { 'x-varnel-locale': language }
    const answer = await createLocalServer().fetch(new Request('http://server/api/v1/nowhere', { headers }))
    return (await answer.json()).error.message
  }
  expect(await refused('de-AT')).toBe('Das gibt es nicht mehr')
  expect(await refused('zh-TW')).toBe('內容不存在或已被移除')
  expect(await refused('en')).toBe('This is gone')
  expect(await refused('xx')).toBe('This is gone')
})
