import { readFile } from 'node:fs/promises'
import { provide } from '../core/registry'
import { i18nService, VarnelI18nService } from './i18n-service'

/** For unit tests of whatever shows texts: the real catalogues, read from their files. */
export async function provideTexts(tag = 'zh-Hans'): Promise<VarnelI18nService> {
  const service = new VarnelI18nService((path) => readFile(`public/${path}`, 'utf8'))
  await service.useLocale(tag)
  return provide(i18nService, service)
}
