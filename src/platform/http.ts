import { carriedAddress } from './http-address'
import { fetchTransport } from './http-fetch'
import type { HttpTransport } from './http-transport'
import { uploadTransport } from './http-upload'
import { lastingTransport } from './lasting-request'

const plainTransport = fetchTransport((request) => fetch(request))
const outlivingTransport = lastingTransport(plainTransport)

/** The page's road to any server. */
export const httpTransport: HttpTransport = (request) => {
  const isUpload =
    request.onSendProgress !== undefined || (request.body !== undefined && typeof request.body !== 'string')
  const sendPlain = request.lasting ? outlivingTransport : plainTransport
  const send = isUpload ? uploadTransport : sendPlain
  return send({ ...request, url: carriedAddress(request.url) })
}
