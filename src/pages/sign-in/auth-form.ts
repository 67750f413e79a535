import { computed, type ReadonlySignal, signal } from '@preact/signals'
import { VarnelBindIdentityPageText } from '../../text/groups/account/bind-identity-text'
import { LegalText } from '../../text/groups/account/legal-text'
import { VarnelLoginPageText } from '../../text/groups/account/login-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'

export type LoginMode = 'login' | 'register'
export type AuthCredentialMode = 'password' | 'verificationCode'

/** What readers sign in by: an e-mail address, or else an account name or a phone number. */
export type AuthIdentifierKind = 'email' | 'account'

export type AuthFieldName = 'identifier' | 'code' | 'password'

/** Why the form can't be sent, and the field that has to change. */
export interface FormFault {
  readonly message: VarnelInlineError
  readonly field?: AuthFieldName
}

const shortestPassword = 8

/** What the reader fills in, to sign in or to register. */
export class AuthForm {
  readonly identifier = signal('')
  readonly password = signal('')
  readonly displayName = signal('')
  readonly code = signal('')
  readonly credentialMode = signal<AuthCredentialMode>('password')
  readonly termsAccepted = signal(false)

  readonly identifierKind = computed<AuthIdentifierKind>(() =>
    this.identifier.value.includes('@') ? 'email' : 'account',
  )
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

  /** Empties the form and keeps only who is about to sign in. */
  startAnew(identifier: string): void {
    for (const field of [this.password, this.displayName, this.code]) field.value = ''
    this.identifier.value = identifier
    this.credentialMode.value = 'password'
  }

  /** The first thing that keeps the form from being sent; null when it can be. */
  findFault(): FormFault | null {
    const { identifier, password } = this.entries
    const missing = this.missing
    if (this.isRegistration && identifier && this.identifierKind.peek() === 'account') {
      return { message: () => textNow(VarnelBindIdentityPageText).invalidIdentifier, field: 'identifier' }
    }
    if (missing[0]) return { message: this.nameMissing(missing), field: missing[0] }
    if (this.needsPassword.peek() && password.length < shortestPassword) {
      return { message: () => textNow(VarnelLoginPageText).passwordTooShort, field: 'password' }
    }
    const agreed = !this.isRegistration || this.termsAccepted.peek()
    return agreed ? null : { message: () => textNow(LegalText).agreementRequired }
  }

  /** The fields that are still empty, in the order in which they stand. */
  private get missing(): readonly AuthFieldName[] {
    const needed = {
      identifier: true,
      code: this.needsVerificationCode.peek(),
      password: this.needsPassword.peek(),
    }
    return (['identifier', 'code', 'password'] as const).filter((name) => needed[name] && this.entries[name] === '')
  }

  private nameMissing([first, ...others]: readonly AuthFieldName[]): VarnelInlineError {
    if (!this.isRegistration && others.length > 0) return () => textNow(VarnelLoginPageText).formInvalid
    const name = first === 'identifier' && this.isRegistration ? 'email' : first!
    return () => textNow(VarnelLoginPageText).missing(name)
  }
}

/** A phone number goes without the marks that people write it with; everything else goes as it was typed. */
export function submittedIdentifierOf(text: string): string {
  const typed = text.trim()
  const bare = typed.replace(/[\s().-]+/g, '')
  return /^\+?[0-9]{6,20}$/.test(bare) ? bare : typed
}
