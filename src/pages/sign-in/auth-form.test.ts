import { signal } from '@preact/signals'
import { beforeAll, expect, it } from 'vitest'
import { VarnelInlineError } from '../../text/inline-error'
import { provideTexts } from '../../text/provide-texts'
import { AuthForm, type LoginMode, submittedIdentifierOf } from './auth-form'

const catalogue = provideTexts('en').then((service) => service.catalog.peek())
beforeAll(async () => void (await catalogue))

it.each([
  ['+1 (555) 123 45 67', '+15551234567'],
  ['12.34-56', '123456'],
  ['(12) 345', '(12) 345'],
  [' night.owl ', 'night.owl'],
  ['a.b@varnel.example', 'a.b@varnel.example'],
])('%s is sent as %s', (typed, sent) => expect(submittedIdentifierOf(typed)).toBe(sent))

const login = 'pages.login.errors'

it.each<[string, LoginMode, [string, string, string, boolean], string | null]>([
  [
    'a name for an address',
    'register',
    ['night.owl', '', '', false],
    'pages.profileBindIdentity.errors.invalidIdentifier',
  ],
  ['nothing', 'login', ['', '', '', false], `${login}.formInvalid`],
  ['no name', 'login', ['', 'paper-and-ink', '', false], `${login}.missing.identifier`],
  ['no password but a name', 'login', ['reader', '', '', false], `${login}.missing.password`],
  ['neither code nor password', 'register', ['a@b.c', '', '', true], `${login}.missing.code`],
  ['nothing at all', 'register', ['', '', '', true], `${login}.missing.email`],
  ['a short password', 'login', ['reader', '1234567', '', false], `${login}.passwordTooShort`],
  ['terms not accepted', 'register', ['a@b.c', 'paper-and-ink', '123456', false], 'legal.agreementRequired'],
  ['a password signed in with', 'login', ['reader', 'paper-and-ink', '', false], null],
  ['everything', 'register', ['a@b.c', 'paper-and-ink', '123456', true], null],
])('%s in mode %s', async (_, mode, [identifier, password, code, termsAccepted], key) => {
  const form = new AuthForm(signal(mode))
  const entries = { identifier, password, code, termsAccepted }
  for (const [name, value] of Object.entries(entries)) form[name as 'identifier'].value = value as string
  const fault = form.findFault()
  const catalog = await catalogue
  expect(fault && VarnelInlineError.value(fault.message)).toBe(key && catalog.format(key, { min: '8' }))
})

it('sends codes to addresses alone', () => {
  const form = new AuthForm(signal('login'))
  form.identifier.value = 'a@b.c'
  form.selectCredentialMode('verificationCode')
  expect([form.needsPassword.value, form.needsVerificationCode.value]).toEqual([false, true])
  form.identifier.value = 'a'
  form.selectCredentialMode('verificationCode')
  expect(form.needsPassword.value).toBe(true)
})
