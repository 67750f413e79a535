import type { LatestOwner } from '../../core/latest'
import type { LocalStorageService } from '../../core/storage/local-storage-service'

/**
 * One try to sign in. It counts for as long as its page is open and nobody else signs in or out: a late answer must not
 * sign in over another account.
 */
export class SignInAttempt {
  private session: string

  constructor(
    private readonly owner: LatestOwner,
    private readonly storage: LocalStorageService,
  ) {
    this.session = storage.sessionIdentity
  }

  get isCurrent(): boolean {
    return !this.owner.isClosed && this.isUndisturbed
  }

  /** Whether the session is still as the attempt found or left it. */
  get isUndisturbed(): boolean {
    return this.storage.sessionIdentity === this.session
  }

  /** The attempt itself has changed who is signed in. */
  followSession(): void {
    this.session = this.storage.sessionIdentity
  }
}
