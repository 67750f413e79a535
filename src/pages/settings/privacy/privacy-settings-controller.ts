import { signal } from '@preact/signals'
import { behaviorTracker } from '../../../core/behavior'
import { isGuest } from '../../../core/present-account'
import { findExisting } from '../../../core/registry'
import { PageController } from '../../../navigation/page-controller'
import { DirectMessageChoice } from './direct-message-group'
import { PersonalizationChoice } from './personalization-choice'

/** What the app may know and tell of the reader. */
export class PrivacySettingsController extends PageController {
  private readonly tracker = findExisting(behaviorTracker)
  readonly usageData = signal(this.tracker?.collectionEnabled ?? false)
  /** Null for guests, who get the same recommendations as everybody. */
  readonly personalization = isGuest() ? null : new PersonalizationChoice(this.latest())

  readonly messages = isGuest() ? null : new DirectMessageChoice(this.latest())

  protected override onReady(): void {
    void this.personalization?.load()
    void this.messages?.load()
  }

  setUsageData = (isWanted: boolean): void => {
    this.tracker?.setCollectionEnabled(isWanted)
    this.usageData.value = isWanted
  }
}
