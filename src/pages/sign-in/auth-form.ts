import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { VarnelBindIdentityPageText } from '../../text/groups/account/bind-identity-text'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { type AuthIdentifierKind, identifierKindOf } from './auth-identifier'

export type LoginMode = 'login' | 'register'
export type AuthCredentialMode = 'password' | 'verificationCode'

const shortestPassword = 8

/** What the reader fills in, to sign in or to register. */
export class AuthForm {
  readonly identifier = signal('')
  readonly password = signal('')
  readonly displayName = signal('')
  readonly code = signal('')
  readonly credentialMode = signal<AuthCredentialMode>('password')
  readonly termsAccepted = signal(false)

  readonly identifierKind = computed<AuthIdentifierKind>(() => identifierKindOf(this.identifier.value))
  readonly needsPassword = computed(() => this.isRegistration || this.credentialMode.value === 'password')
  readonly needsVerificationCode = computed(
    () => this.isRegistration || this.credentialMode.value === 'verificationCode',
  )

  constructor(readonly mode: ReadonlySignal<LoginMode>) {}

  get isRegistration(): boolean {
    return this.mode.value === 'register'
  }

  /** The identifier and the code as they are meant; a password is taken as typed. */
  get entries() {
    return {
      identifier: this.identifier.peek().trim(),
      password: this.password.peek(),
      code: this.code.peek().trim(),
    }
  }

  /** Only an address can be sent a code. */
  selectCredentialMode(mode: AuthCredentialMode): void {
    this.credentialMode.value = this.identifierKind.peek() === 'email' ? mode : 'password'
  }

  /** Why the form cannot be sent yet, the first reason first; null when it can. */
  findFault(): VarnelInlineError | null {
    const { identifier, password, code } = this.entries
    const isRegistration = this.isRegistration
    if (isRegistration && identifier && this.identifierKind.peek() === 'account') {
      return () => textNow(VarnelBindIdentityPageText).invalidIdentifier
    }
    const isFilled = identifier !== '' && (code !== '' || !this.needsVerificationCode.peek())
    const isLongEnough = password.length >= shortestPassword || !this.needsPassword.peek()
    if (isFilled && password !== '' && !isLongEnough) return () => textNow(VarnelLoginPageText).passwordTooShort
    if (!isFilled || !isLongEnough) {
      return () => textNow(VarnelLoginPageText)[isRegistration ? 'registerFormInvalid' : 'formInvalid']
    }
    return isRegistration && !this.termsAccepted.peek() ? () => textNow(LegalText).agreementRequired : null
  }
}
