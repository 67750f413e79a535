import { carriedAddress } from './http-address'
import { fetchTransport } from './http-fetch'
import type { HttpTransport } from './http-transport'
import { uploadTransport } from './http-upload'

const plainTransport = fetchTransport((request) => fetch(request))

/** The page's road to any server. */
export const httpTransport: HttpTransport = (request) => {
  const isUpload =
    request.onSendProgress !== undefined || (request.body !== undefined && typeof request.body !== 'string')
  const send = isUpload ? uploadTransport : plainTransport
  return send({ ...request, url: carriedAddress(request.url) })
}
