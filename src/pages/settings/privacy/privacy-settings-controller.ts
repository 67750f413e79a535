import { signal } from '@preact/signals'
import { behaviorTracker } from '../../../core/behavior'
import { isGuest, presentAccount } from '../../../core/present-account'
import { findExisting } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { DirectMessageChoice } from './direct-message-group'
import { PersonalizationChoice } from './personalization-choice'

/** What the app may know and tell of the reader. */
export class PrivacySettingsController extends PageController {
  private readonly tracker = findExisting(behaviorTracker)
  readonly usageData = signal(this.tracker?.collectionEnabled ?? false)
  /** Null for guests, who get the same recommendations as everybody. */
  readonly personalization = signal<PersonalizationChoice | null>(null)
  readonly messages = signal<DirectMessageChoice | null>(null)

  constructor() {
    super()
    this.begin()
    // Guests may be here too, so that the page stays when somebody signs in or out in another tab.
    this.watch(presentAccount, () => {
      this.begin()
      this.load()
    })
  }

  protected override onReady(): void {
    this.load()
  }

  setUsageData = (isWanted: boolean): void => {
    this.tracker?.setCollectionEnabled(isWanted)
    this.usageData.value = isWanted
  }

  private begin(): void {
    this.usageData.value = this.tracker?.collectionEnabled ?? false
    this.personalization.value = isGuest() ? null : new PersonalizationChoice(this.latest())
    this.messages.value = isGuest() ? null : new DirectMessageChoice(this.latest())
  }

  private load(): void {
    void this.personalization.peek()?.load()
    void this.messages.peek()?.load()
  }
}
