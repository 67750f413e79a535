import { choice } from '../../choice'
import { fixed } from '../../placeholders'
import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** Changing a password, or setting the first one. */
export class VarnelChangePasswordPageText extends texts('pages.profileChangePassword', {
  title: plain,
  setTitle: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  notice: format('identifier'),
  setNotice: format('identifier'),
  setNeedsEmail: plain,
  missingIdentifier: plain,
  usePassword: plain,
  useCode: plain,
  currentLabel: plain,
  currentHint: plain,
  codeLabel: plain,
  codeHint: plain,
  sendCode: plain,
  sendingCode: plain,
  resendCode: format('seconds'),
  codeDeliveryFailed: plain,
  newLabel: plain,
  newHint: format(fixed('min', 8)),
  confirmLabel: plain,
  confirmHint: plain,
  validation: choice(['tooShort', 'sameAsCurrent', 'mismatch']),
  submit: plain,
  submitting: plain,
  submitFailed: plain,
  success: plain,
  successWithRevoked: plural('count'),
}) {}
