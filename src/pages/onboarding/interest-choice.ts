/*
 * Holds what a reader has ticked and which groups are open as signals for the view, and sends the
 * choice to the server. Taps change these sets in memory only; `submit` takes a sorted copy and
 * sends it with the revision of the offer it was made from. When the server refuses that revision
 * as outdated, a fresh offer is fetched and the choice goes out again under its revision.
 */
import { computed, signal } from '@preact/signals'
import { type OnboardingInterests, onboardingInterestsApi } from '../../api/recommendations/onboarding-interests-api'
import { developerLog } from '../../core/developer-log'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { type Sent, sendAgain } from '../../net/sent'
import { asFailure } from '../../platform/failure'
import { pushBack } from '../../platform/haptics'

/**
 * Makes a new set, because a signal tells its readers of a new value, not of a change inside the
 * old one. `delete` gives false for a key that wasn't there, which is then added.
 */
const toggled = (keys: ReadonlySet<string>, key: string): ReadonlySet<string> => {
  const others = new Set(keys)
  if (!others.delete(key)) others.add(key)
  return others
}

/** What a new reader likes, of what the server offers. */
export class InterestChoice {
  private readonly api = find(onboardingInterestsApi)
  readonly selected = signal<ReadonlySet<string>>(new Set())
  readonly expanded
  readonly isSubmitting = signal(false)
  readonly isFull = computed(() => this.selected.value.size >= this.offer.maxSelections)

  constructor(readonly offer: OnboardingInterests) {
    const open = offer.groups.filter(({ collapsed }) => !collapsed)
    this.expanded = signal<ReadonlySet<string>>(new Set(open.map(({ groupKey }) => groupKey)))
  }

  toggleGroup = (key: string): void => {
    this.expanded.value = toggled(this.expanded.peek(), key)
  }

  toggle = (key: string): void => {
    // A full choice still lets a selected key through, so that taking it off makes room: with a
    // limit of 3 and 3 selected, only a fourth is turned away.
    const isOneTooMany = this.isFull.peek() && !this.selected.peek().has(key)
    if (isOneTooMany) pushBack()
    else if (!this.isSubmitting.peek()) this.selected.value = toggled(this.selected.peek(), key)
  }

  /** False when the server doesn't know of the choice. */
  submit = async (): Promise<boolean> => {
    this.isSubmitting.value = true
    const keys = [...this.selected.peek()].sort()
    let sent = await this.send(keys, this.offer)
    if (sent.end === 'refused' && isOutdated(sent.failure)) sent = await this.sendAnew(keys)
    if (sent.end !== 'done') developerLog('OnboardingController', '提交兴趣失败', sent.failure)
    return sent.end === 'done'
  }

  private send(keys: readonly string[], { preferenceRevision }: OnboardingInterests): Promise<Sent<unknown>> {
    // Made outside the closure, so that tries of the same request share one key; `sendAnew` comes
    // through here again and gets another.
    const key = newUuidIdempotencyKey()
    return sendAgain(() => this.api.complete(preferenceRevision, key, keys))
  }

  /** The reader's likes have changed since, perhaps on another device: what is still offered goes out once more. */
  private async sendAnew(keys: readonly string[]): Promise<Sent<unknown>> {
    try {
      const offer = await this.api.interests().ask()
      return await this.send(
        keys.filter((key) => offer.keys.has(key)),
        offer,
      )
    } catch (thrown) {
      return { end: 'refused', failure: asFailure(thrown) }
    }
  }
}

const isOutdated = (failure: unknown) =>
  failure instanceof BackendApiError && failure.code === 'onboarding_revision_conflict'
