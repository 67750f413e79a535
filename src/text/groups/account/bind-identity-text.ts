import { at, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Adding an email address to an account. */
export class VarnelBindIdentityPageText extends texts('pages.profileBindIdentity', {
  back: plain,
  emailTitle: at('email.title'),
  emailDescription: at('email.description'),
  emailLabel: at('email.identifierLabel'),
  emailHint: at('email.identifierHint'),
  verificationCodeLabel: plain,
  sendCode: at('actions.sendCode'),
  sendingCode: at('actions.sendingCode'),
  resendCode: at('actions.resendCode', format('seconds')),
  currentPasswordLabel: plain,
  currentPasswordHint: plain,
  oauthReauthHint: plain,
  submit: at('actions.submit'),
  submitting: at('actions.submitting'),
  deliveryFailed: at('errors.deliveryFailed'),
  failed: at('errors.failed'),
  formInvalid: at('errors.formInvalid'),
  invalidIdentifier: at('errors.invalidIdentifier'),
  reauthUnavailable: at('errors.reauthUnavailable'),
}) {}
