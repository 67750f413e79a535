/*
 * Follows personalization from blocked to enabled against a local server, then checks how an
 * unreadable switch is parsed.
 */
import { expect, it } from 'vitest'
import { createLocalServer } from '../../../server/local-server'
import { provideTexts } from '../../text/provide-texts'
import { signedInHttp } from '../test-account'
import { ReaderPrivacySettings, ReaderRecommendationProfileApi } from './reader-recommendation-profile-api'

it('recommends to the reader’s taste once the notice is acknowledged', async () => {
  await provideTexts()
  const api = new ReaderRecommendationProfileApi(signedInHttp(createLocalServer()))
  // The version has to be taken now: after it is acknowledged, the settings carry an empty one.
  const { personalizationBlockedReason, personalizationNoticeVersion } = await api.privacySettings()
  expect(personalizationBlockedReason).toBe('notice_pending')
  // Without the version the switch is refused, and the next call shows that this does not stop a
  // proper attempt.
  await expect(api.setPersonalization(true)).rejects.toMatchObject({ code: 'personalization_notice_required' })
  expect(await api.setPersonalization(true, personalizationNoticeVersion)).toEqual({
    personalizationEnabled: true,
    personalizationSwitch: true,
    personalizationBlockedReason: null,
    personalizationNoticeVersion: '',
  })
})

it('takes a switch that the server does not name for what is in effect', () => {
  // The text `'false'` is no boolean, so the switch follows the enabled flag and is true.
  const json = { personalized_recommendation_enabled: true, personalized_recommendation_switch: 'false' }
  expect(ReaderPrivacySettings(json).personalizationSwitch).toBe(true)
})
