import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** [Chinese, English], as a reader would see them. */
const messages: Readonly<Record<string, readonly [string, string]>> = {
  bad_request: ['请求内容无法读取', 'The request could not be read'],
  field_required: ['请填写必填内容', 'Something required is missing'],
  unauthorized: ['请先登录', 'Please sign in first'],
  not_found: ['内容不存在或已被移除', 'This no longer exists'],
  conflict: ['该账号已被注册', 'This account exists already'],
  invalid_credentials: ['账号或密码不正确', 'Wrong account or password'],
  invalid_refresh_token: ['登录已过期，请重新登录', 'Your session has ended, please sign in again'],
  invalid_verification_code: ['验证码不正确或已过期', 'This code is wrong or has expired'],
  password_or_verification_code_required: ['请输入密码或验证码', 'Enter a password or a code'],
  terms_acceptance_required: ['请先同意用户协议', 'Please accept the terms first'],
  age_band_below_minimum: ['未达到使用本服务的最低年龄', 'You are too young for this service'],
  guardian_consent_required: ['需要监护人同意', 'A guardian has to agree'],
  service_unavailable: ['服务暂时不可用', 'The service is not available right now'],
  internal_error: ['服务器出错了', 'The server made a mistake'],
}

/** Thrown by a handler to refuse a request with a code that the client knows. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly code: string,
    readonly params: Readonly<Record<string, string>> = {},
  ) {
    super(code)
  }
}

/** The shape in which every refused request is answered. */
export function refuse(c: Context, { status, code, params }: Refusal): Response {
  const isChinese = (c.req.header('x-varnel-locale') ?? 'zh').startsWith('zh')
  const [chinese, english] = messages[code] ?? [code, code]
  return c.json(
    {
      error: {
        code,
        message_key: `errors.${code}`,
        message: isChinese ? chinese : english,
        locale: isChinese ? 'zh-Hans' : 'en',
        request_id: crypto.randomUUID(),
        params,
      },
    },
    status,
  )
}
