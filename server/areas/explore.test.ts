import { expect, it } from 'vitest'
import { createLocalServer } from '../local-server'
import { askAs } from '../test-client'

it.each(['en', 'zh-Hans'])('finds something for each popular search in %s', async (locale) => {
  const ask = askAs(createLocalServer(), null)
  const { items } = (await ask('GET', `reader/search/hot?locale=${locale}`)).json
  for (const { query } of items) {
    const found = (await ask('GET', `reader/search?q=${encodeURIComponent(query)}&locale=${locale}`)).json
    expect([query, found.total]).not.toEqual([query, 0])
  }
})
