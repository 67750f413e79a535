import { describe, expect, it } from 'vitest'
import { Failure } from '../platform/failure'
import { AppErrorReport } from './error-capture'
import { redactErrorText } from './redact-error-text'

describe('redactErrorText', () => {
  it.each([
    ['  bad token=abc for a.b@mail.example\nsecond line', 'bad token=<redacted> for <email>'],
    ['refresh_token=abc', 'refresh_token=<redacted>'],
    ['accessToken: abc', 'accessToken=<redacted>'],
    ['current_password=hunter2', 'current_password=<redacted>'],
    ['{"password":"hunter \\" two","x":1}', '{"<text>"x":1}'],
    ['authorization: Basic dXNlcjpwYXNz', 'authorization=<redacted>'],
    ['Authorization: Bearer abc.def', 'Authorization=<redacted> <token>'],
    ['GET /x?work=7&a=b failed', 'GET /x?<query> failed'],
    ['id 0123456789abcdef0123456789', 'id <token>'],
    ['type "String" is not "Map<String, int>?"', 'type "String" is not "Map<String, int>?"'],
    ["the title 'war and peace' and ''", 'the title "<text>" and "<text>"'],
    ['「秘密」 and “a b”', '"<text>" and "<text>"'],
    ['x '.repeat(150), `${'x '.repeat(100)}…`],
  ])('%j', (text, expected) => expect(redactErrorText(text)).toBe(expected))
})

describe('AppErrorReport', () => {
  it('keeps the text of a mistake and drops that of a failure', () => {
    const mistake = AppErrorReport.capture('zone', new TypeError('no token=abc here'))
    expect(AppErrorReport.line(mistake)).toBe('zone | TypeError | no token=<redacted> here')
    expect(AppErrorReport.line(AppErrorReport.capture('platform', new Failure('secret story')))).toBe(
      'platform | Failure',
    )
  })

  it('has no unredacted text in the stack', () => {
    expect(AppErrorReport.capture('zone', new Error('first\ntoken=abc')).stack).not.toContain('abc')
  })
})
