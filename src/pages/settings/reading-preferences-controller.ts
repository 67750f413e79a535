import { computed, signal } from '@preact/signals'
import { exploreApi } from '../../api/explore/explore-api'
import { type OnboardingInterests, onboardingInterestsApi } from '../../api/recommendations/onboarding-interests-api'
import {
  type ReaderInferredTag,
  type ReaderRecommendationProfile,
  readerRecommendationProfileApi,
} from '../../api/recommendations/reader-recommendation-profile-api'
import { OwnChoices } from '../../common/sending/own-choices'
import { newUuidIdempotencyKey } from '../../core/idempotency-key'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { PersonalizationChoice } from './privacy/personalization-choice'

/** What the reader wants more of and less of, and what the server makes of their reading. */
export class ReadingPreferencesController extends PageController {
  private readonly api = find(readerRecommendationProfileApi)
  private readonly loads = this.latest()
  private readonly choices = new OwnChoices('ReadingPreferencesController', '阅读偏好保存失败')
  private lastSave: Promise<unknown> = Promise.resolve()
  readonly personalization = new PersonalizationChoice(this.latest())
  readonly profile = signal<ReaderRecommendationProfile | null>(null)
  readonly interests = signal<OnboardingInterests | null>(null)
  readonly saveFailed = signal(false)

  constructor() {
    super()
    void this.load()
    this.loads.onAccountChange(() => this.choices.reset())
    // What is inferred is told only while recommendations follow it.
    this.watch(
      () => this.personalization.setting.value.value?.personalizationEnabled,
      (_isOn) => void (this.profile.peek() && this.reload()),
    )
  }

  readonly hasFailed = computed(
    () => !this.profile.value && !this.loads.busy.value && this.loads.failure.value !== null,
  )

  load = async (): Promise<void> => {
    const ask = () => Promise.all([this.api.profile(), find(onboardingInterestsApi).interests().ask()])
    void this.personalization.load()
    await this.loads.run(ask, ([profile, interests]) => {
      this.profile.value = profile
      this.interests.value = interests
    })
  }

  isLiked = (key: string): boolean => this.choices.isOn(`like ${key}`, this.hasSaid(key, 'like'))
  isDisliked = (key: string): boolean => this.choices.isOn(`dislike ${key}`, this.hasSaid(key, 'dislike'))
  isMuted = ({ key, muted }: ReaderInferredTag): boolean => this.choices.isOn(`mute ${key}`, muted)

  /** Liked before, and not among what is offered. */
  readonly otherLikes = computed(() => {
    const offered = this.interests.value?.keys
    return (this.profile.value?.preferences ?? []).filter(({ key, action }) => action === 'like' && !offered?.has(key))
  })

  readonly dislikes = computed(() =>
    (this.profile.value?.preferences ?? []).filter(({ action }) => action === 'dislike'),
  )

  toggleLike = (key: string): Promise<void> => this.say(key, 'like', !this.isLiked(key))
  toggleDislike = (key: string): Promise<void> => this.say(key, 'dislike', !this.isDisliked(key))

  toggleMuted = (tag: ReaderInferredTag): Promise<void> => {
    const isWanted = !this.isMuted(tag)
    return this.choose(`mute ${tag.key}`, isWanted, {
      save: () => this.api.setTagMuted(tag.key, isWanted),
      read: async () => (await this.api.profile()).inferred.some(({ key, muted }) => key === tag.key && muted),
    })
  }

  private async say(key: string, action: 'like' | 'dislike', isWanted: boolean): Promise<void> {
    const idempotencyKey = newUuidIdempotencyKey()
    await this.choose(`${action} ${key}`, isWanted, {
      save: () => this.inTurn(() => this.save(key, isWanted ? action : 'clear', idempotencyKey)),
      read: async () => hasSaid(await this.api.profile(), key, action),
    })
    // What somebody likes now, they dislike no more.
    if (!this.choices.hasPending) await this.reload()
  }

  private async choose(id: string, isWanted: boolean, ways: Parameters<OwnChoices['choose']>[2]): Promise<void> {
    this.saveFailed.value = false
    if (!(await this.choices.choose(id, isWanted, ways))) this.saveFailed.value = true
  }

  /** Each change counts up what the next one has to name. */
  private inTurn<T>(save: () => Promise<T>): Promise<T> {
    const saved = this.lastSave.then(save, save)
    this.lastSave = saved
    return saved
  }

  private async save(key: string, action: 'like' | 'dislike' | 'clear', idempotencyKey: string): Promise<void> {
    const send = () =>
      find(exploreApi).saveClassificationPreference(
        key,
        action,
        this.profile.peek()!.preferenceRevision,
        idempotencyKey,
      )
    try {
      this.count(await send())
    } catch (thrown) {
      if (!(thrown instanceof BackendApiError && thrown.httpStatus === 409)) throw thrown
      // Another device has changed something since.
      this.count((await this.api.profile()).preferenceRevision)
      this.count(await send())
    }
  }

  private count(preferenceRevision: number): void {
    this.profile.value = { ...this.profile.peek()!, preferenceRevision }
  }

  private reload = (): Promise<void> =>
    this.loads.run(this.api.profile, (profile) => {
      this.profile.value = profile
    })

  private hasSaid = (key: string, action: 'like' | 'dislike'): boolean =>
    this.profile.value !== null && hasSaid(this.profile.value, key, action)
}

const hasSaid = ({ preferences }: ReaderRecommendationProfile, key: string, action: 'like' | 'dislike'): boolean =>
  preferences.some((said) => said.key === key && said.action === action)
