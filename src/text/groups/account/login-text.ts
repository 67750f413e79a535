import { choice } from '../../choice'
import { fixed } from '../../placeholders'
import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Signing in, and making an account. */
export class VarnelLoginPageText extends texts('pages.login', {
  title: plain,
  tagline: plain,
  identifierLabel: at('form.identifier'),
  passwordLabel: at('form.password'),
  displayNameLabel: at('form.displayName'),
  verificationCodeLabel: at('form.verificationCode'),
  passwordMethod: at('methods.password'),
  verificationCodeMethod: at('methods.verificationCode'),
  accountPasswordOnly: plain,
  codeLoginHint: plain,
  sendCode: at('actions.sendCode'),
  sendingCode: at('actions.sendingCode'),
  resendCode: at('actions.resendCode', format('seconds')),
  continueWithAccount: at('actions.continueWithAccount'),
  loginAction: at('actions.login'),
  registerAction: at('actions.register'),
  submitting: at('actions.submitting'),
  forgotPassword: at('actions.forgotPassword'),
  googleAction: at('actions.google'),
  googleShort: at('actions.googleShort'),
  appleAction: at('actions.apple'),
  appleShort: at('actions.appleShort'),
  noAccount: at('footer.noAccount'),
  createAccount: at('footer.createAccount'),
  haveAccount: at('footer.haveAccount'),
  loginTab: at('tabs.login'),
  newAccountTitle: at('newAccount.title'),
  newAccountMessage: at('newAccount.message', format('address')),
  formInvalid: at('errors.formInvalid'),
  missing: at('errors.missing', choice(['identifier', 'email', 'code', 'password'])),
  passwordTooShort: at('errors.passwordTooShort', format(fixed('min', 8))),
  networkError: at('errors.network'),
  googleError: at('errors.google'),
  appleError: at('errors.apple'),
}) {}
