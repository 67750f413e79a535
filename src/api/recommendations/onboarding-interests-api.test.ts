/*
 * Tries the choice of interests against a local server, and the parsing of a sparse answer without
 * one.
 */
import { expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { provideTexts } from '../../text/provide-texts'
import { newReaderId, signedInHttp } from '../test-account'
import { OnboardingInterests, OnboardingInterestsApi } from './onboarding-interests-api'

it('takes a choice once, and none that was made before the last', async () => {
  await provideTexts()
  const api = new OnboardingInterestsApi(signedInHttp(createLocalServer(), newReaderId))
  const { keys, groups, preferenceRevision } = await api.interests().ask()
  // The set would be smaller than the flat list if two groups shared a key.
  expect(keys.size, 'no key in two groups').toBe(groups.flatMap(({ options }) => options).length)
  await api.complete(preferenceRevision, 'a', ['fantasy', 'content.fantasy'])
  // Repeats the same idempotency key, so the revision must rise by one and not by two.
  await api.complete(preferenceRevision, 'a', ['fantasy', 'content.fantasy'])
  expect((await api.interests().ask()).preferenceRevision).toBe(preferenceRevision + 1)
  // A new idempotency key with the old revision is a different choice, made too late, and must be
  // refused.
  await expect(api.complete(preferenceRevision, 'b', [])).rejects.toMatchObject({
    code: 'onboarding_revision_conflict',
  })
})

it('makes do with a list that says little', () => {
  // Of three options only `b` is left: the first has no key and `'c'` is no object.
  const groups = [{ group_key: 'a', options: [{ label: 'nameless' }, { key: 'b' }, 'c'] }, null]
  expect(OnboardingInterests({ groups })).toMatchObject({
    maxSelections: 8,
    preferenceRevision: 0,
    groups: [{ label: '', collapsed: false, options: [{ key: 'b', label: '' }] }],
  })
})
