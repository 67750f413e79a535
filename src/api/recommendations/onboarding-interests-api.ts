/*
 * Offers the interests a new reader can pick from and sends back the choice. The order matters:
 * `interests` brings a `preferenceRevision`, which `complete` must return as `expectedRevision` so
 * that a choice based on an outdated state can be refused. Options without a key are removed while
 * parsing, so the derived `keys` holds only keys that can be sent.
 */
import { flag, int, type ModelOf, model, object, objects, text } from '../../core/model'
import { find, service } from '../../core/registry'
import { ApiClient, baseErrorCodes } from '../../net/api-client'
import { httpUtil } from '../../net/http-util'

const OnboardingInterestOption = model({ key: text('key'), label: text('label') })

/**
 * Kept outside the group model so that the group can call it on its map and filter the result.
 */
const options = objects('options', OnboardingInterestOption)

export const OnboardingInterestGroup = model({
  groupKey: text('group_key'),
  label: text('label'),
  collapsed: flag('collapsed'),
  // An option whose key is missing reads as `''` and could not be sent as a choice, so it is left
  // out.
  options: (map) => options(map).filter(({ key }) => key !== ''),
})
export interface OnboardingInterestGroup extends ModelOf<typeof OnboardingInterestGroup> {}

/** What a reader may say they like. */
export const OnboardingInterests = model(
  {
    maxSelections: int('max_selections', 8),
    notice: text('notice'),
    groups: objects('groups', OnboardingInterestGroup),
    /** Goes back with a choice, which is refused when the reader's likes have changed since. */
    preferenceRevision: object('state', int('preference_revision')),
  },
  { keys: ({ groups }) => new Set(groups.flatMap((group) => group.options.map(({ key }) => key))) },
)
export interface OnboardingInterests extends ModelOf<typeof OnboardingInterests> {}

const path = '/api/v1/reader/onboarding/interests'

/** What a new reader likes. */
export class OnboardingInterestsApi extends ApiClient {
  protected override readonly knownErrorCodes: ReadonlySet<string> = new Set([
    ...baseErrorCodes,
    'onboarding_request_invalid',
    'onboarding_revision_conflict',
    'onboarding_idempotency_conflict',
    'onboarding_preference_limit_exceeded',
  ])

  interests = () => this.read(path, OnboardingInterests)

  /**
   * To repeat a failed attempt, pass the same `idempotencyKey` and revision; a new choice needs a
   * new key and the latest revision. Neither the number of keys nor `maxSelections` is checked
   * here.
   */
  complete = (expectedRevision: number, idempotencyKey: string, keys: readonly string[]) =>
    this.write('PUT', path, null, {
      headers: { 'Idempotency-Key': idempotencyKey },
      data: { action: 'complete', keys, expected_revision: expectedRevision },
    })
}

export const onboardingInterestsApi = service(
  'OnboardingInterestsApi',
  () => new OnboardingInterestsApi(find(httpUtil)),
)
