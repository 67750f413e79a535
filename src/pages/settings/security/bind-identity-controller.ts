import { computed, signal } from '@preact/signals'
import { authApi } from '../../../api/auth/auth-api'
import type { BindIdentityRequest, Reauthentication } from '../../../api/auth/auth-requests'
import type { AuthIdentityBinding } from '../../../api/auth/auth-user'
import { Sending } from '../../../common/sending/sending'
import { signInProviders } from '../../../common/sign-in-providers'
import { developerLog } from '../../../core/developer-log'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { asFailure } from '../../../platform/failure'
import { VarnelBindIdentityPageText } from '../../../text/groups/account/bind-identity-text'
import { textNow } from '../../../text/use-text'
import { EmailCode } from './email-code'
import { proveBy, vouchingProviders } from './second-proof'

const address = /^[^@\s]+@[^@\s]+\.[^@\s]+$/

/** Adds an email address to an account that has none. */
export class BindIdentityController extends PageController {
  private readonly api = find(authApi)
  private readonly bindings = signal<readonly AuthIdentityBinding[]>([])
  private readonly hasPassword = signal(true)
  private readonly isProving = signal(false)
  readonly email = signal('')
  readonly password = signal('')
  readonly code = new EmailCode({
    purpose: 'bind_identity',
    address: () => this.address.value,
    failed: () => textNow(VarnelBindIdentityPageText).deliveryFailed,
  })
  readonly sending = new Sending('BindIdentityController', {
    send: (request: BindIdentityRequest) => this.api.bindIdentity(request),
    // The account had no address before: whatever is there now is this one.
    find: async () => (await this.api.identityBindings().ask()).find(isEmail) ?? null,
    failed: () => textNow(VarnelBindIdentityPageText).failed,
  })

  constructor() {
    super()
    this.onClose(() => this.code.sender.stop())
    this.watch(
      () => [this.email.value, this.code.text.value, this.password.value].join('\n'),
      () => {
        this.sending.error.value = this.code.error.value = null
      },
    )
    // Without an answer the account is taken for one with a password, as most are.
    void this.latest().run(this.api.me().ask, ({ hasPassword }) => {
      this.hasPassword.value = hasPassword !== false
    })
    void this.latest().run(this.api.identityBindings().ask, (bindings) => {
      this.bindings.value = bindings
      for (const name of vouchingProviders(bindings)) void signInProviders[name].prepare?.()
    })
  }

  readonly isBusy = computed(() => this.isProving.value || this.sending.isBusy.value)

  /** Who vouches for a reader that has no password: a provider, or nobody. */
  readonly proof = computed(() =>
    this.hasPassword.value ? 'password' : (vouchingProviders(this.bindings.value)[0] ?? 'nobody'),
  )

  submit = async (): Promise<void> => {
    if (this.isBusy.peek()) return
    const fault = this.findFault()
    this.sending.error.value = fault && (() => textNow(VarnelBindIdentityPageText)[fault])
    if (fault) return
    const proof = await this.prove()
    if (!proof || this.isClosed) return
    const verificationCode = this.code.text.peek().trim()
    const sent = await this.sending.run({ ...proof, email: this.address.peek(), verificationCode })
    if (sent?.end === 'done' && !this.isClosed) navigator.pop(true)
  }

  /** Empty until a whole address is there. */
  private readonly address = computed(() => {
    const typed = this.email.value.trim()
    return address.test(typed) ? typed : ''
  })

  private findFault() {
    if (this.address.peek() === '') return 'invalidIdentifier'
    const proof = this.proof.peek()
    if (this.code.text.peek().trim() === '' || (proof === 'password' && this.password.peek() === ''))
      return 'formInvalid'
    return proof === 'nobody' ? 'reauthUnavailable' : null
  }

  private async prove(): Promise<Reauthentication | null> {
    const proof = this.proof.peek()
    if (proof === 'password' || proof === 'nobody') return { currentPassword: this.password.peek() }
    this.isProving.value = true
    try {
      return await proveBy(proof)
    } catch (thrown) {
      developerLog('BindIdentityController', 'the provider did not vouch', asFailure(thrown))
      this.sending.error.value = () => textNow(VarnelBindIdentityPageText).failed
      return null
    } finally {
      this.isProving.value = false
    }
  }
}

const isEmail = ({ identityType, status }: AuthIdentityBinding) =>
  identityType.toLowerCase() === 'email' && status === 'active'
