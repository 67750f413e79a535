/*
 * Reads a short version of the home feed, built from the same `recommended` fields as home but
 * without a cursor for more.
 */
import { list, model } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'
import { hasEssayId } from '../essays/essay'
import { ReaderEssayCard } from '../essays/essay-card'
import { recommended } from './reader-home-api'

/**
 * Essays are read as cards here, where home reads them as `ReaderEssay`; both use `hasEssayId` as
 * the filter.
 */
const ReaderGlanceResponse = model({ ...recommended, essays: list('essays', ReaderEssayCard, hasEssayId) })

/** The same kinds of things as on home, at a glance. */
export class ReaderGlanceApi extends ApiClient {
  glance = () =>
    this.read('/api/v1/reader/glance', ReaderGlanceResponse, {
      authMode: 'optionalToken',
      queryParameters: { limit: 20, include_essays: true },
    })
}

export const readerGlanceApi = service('ReaderGlanceApi', () => new ReaderGlanceApi(find(httpUtil)))
