import { describe, expect, it, vi } from 'vitest'
import { Failure } from '../platform/failure'
import { developerLog } from './developer-log'
import { AppErrorReport, runWithErrorCapture } from './error-capture'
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

it.each(['a', 'eyJ', '-a', '「', '"', '?a', 'a@', '.', 'token '])(
  'redacts a long text of %j in one reading',
  // Read anew from every letter, it would take minutes.
  (piece) => expect(redactErrorText(piece.repeat(400_000)).length).toBeLessThan(202),
)

describe('developerLog', () => {
  class Refused extends Failure {
    readonly httpStatus = 422
    readonly code = 'weak_password'
    readonly payload = { password: 'hunter2' }
  }

  it('tells what failed and why, never what was sent or answered', () => {
    const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
    developerLog('Account', 'Not saved', new Refused('hunter2 is too short'))
    developerLog('Store', 'Not written', new Failure('disk full', { cause: new TypeError('token=abc') }))
    expect(log.mock.calls).toEqual([
      ['[Account] Not saved: Refused 422 weak_password'],
      ['[Store] Not written: Failure disk full < TypeError token=<redacted>'],
    ])
    log.mockRestore()
  })
})

describe('AppErrorReport', () => {
  it('keeps the text of a mistake and drops that of a failure', () => {
    const mistake = AppErrorReport.capture('zone', new TypeError('no token=abc here'))
    expect(AppErrorReport.line(mistake)).toBe('zone | TypeError | no token=<redacted> here')
    expect(AppErrorReport.line(AppErrorReport.capture('platform', new Failure('secret story')))).toBe(
      'platform | Failure',
    )
  })

  it.each(['first\ntoken=abc', 'no such reader: abc@mail.example', 'abc@mail.example'])(
    'keeps %j out of the stack',
    (text) => {
      const { stack } = AppErrorReport.capture('zone', new Error(text))
      expect(stack).toMatch(/^ +at /)
      expect(stack).not.toContain('abc')
    },
  )

  it('reads the stacks of every browser, without what an address carries', () => {
    const error = Object.assign(new Error('no abc@x.example here'), {
      stack: 'open@https://app/x.js?token=abc:1:2\n@https://app/x.js:3:4',
    })
    expect(AppErrorReport.capture('zone', error).stack).toBe('open@https://app/x.js:1:2\n@https://app/x.js:3:4')
  })
})

it('writes to the log what nobody caught, but not what browsers only call an error', () => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  runWithErrorCapture(async () => {})
  const tell = (message: string, error?: Error) =>
    page.dispatchEvent(Object.assign(new Event('error', { cancelable: true }), { message, error }))
  tell('ResizeObserver loop completed with undelivered notifications.')
  expect(log).not.toHaveBeenCalled()
  tell('Uncaught TypeError: no book', new TypeError('no book'))
  expect(log.mock.calls[0]?.[0]).toContain('[ErrorReporter] platform | TypeError | no book')
  log.mockRestore()
  vi.unstubAllGlobals()
})
