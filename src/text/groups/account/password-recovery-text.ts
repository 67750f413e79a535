import { choice } from '../../choice'
import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelPasswordRecoveryPageText extends texts('pages.passwordRecovery', {
  title: plain,
  back: plain,
  description: plain,
  identifierLabel: plain,
  identifierRequired: plain,
  requestCode: plain,
  requesting: plain,
  codeSent: plain,
  resend: plain,
  requestFailed: plain,
  verificationCodeLabel: plain,
  newPasswordLabel: plain,
  confirmPasswordLabel: plain,
  validation: choice(['tooShort', 'mismatch']),
  submit: plain,
  submitting: plain,
  submitFailed: plain,
  success: plain,
}) {}
