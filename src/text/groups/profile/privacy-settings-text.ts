import { at, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelPrivacySettingsPageText extends texts('pages.profilePrivacySettings', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  saveFailed: plain,
  usageDataTitle: at('usageData.title'),
  usageDataSubtitle: at('usageData.subtitle'),
  personalizationTitle: at('personalization.title'),
  personalizationSubtitle: at('personalization.subtitle'),
}) {}
