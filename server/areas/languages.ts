import type { Area } from '../area'

const interfaceLanguages = [
  ...['zh-Hans', 'zh-Hant', 'en', 'ja', 'ko', 'vi', 'hi', 'th', 'id', 'ms'],
  ...['fil', 'my', 'km', 'lo', 'ru', 'es', 'pt', 'fr', 'de', 'tr'],
]
const otherReadingLanguages = ['ar', 'it']
const otherNativeLanguages = ['bn', 'nl', 'pl', 'sv', 'sw', 'uk', 'ur']

const nameIn = (reader: string, code: string) => new Intl.DisplayNames([reader], { type: 'language' }).of(code) ?? code

const languages = [...interfaceLanguages, ...otherReadingLanguages, ...otherNativeLanguages].map((code) => ({
  code,
  locale: code,
  native_name: nameIn(code, code),
  zh_name: nameIn('zh-Hans', code),
  english_name: nameIn('en', code),
  short_label: code.slice(0, 3).replace('-', '').toUpperCase(),
  ui_supported: interfaceLanguages.includes(code),
  reading_supported: !otherNativeLanguages.includes(code),
  culture_supported: true,
}))

export const languagesArea: Area = (app) => {
  app.get('/api/v1/i18n/languages', (c) => c.json({ version: '1', items: languages }))
}
