import type { AgeBand } from '../../../api/auth/age-band'
import { PrivacyPolicyLink } from '../../../common/legal/policy-link'
import { type PageProps, pageModule } from '../../../navigation/route'
import { AgeBandText } from '../../../text/groups/account/age-band-text'
import { VarnelPrivacySettingsPageText } from '../../../text/groups/profile/privacy-settings-text'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSwitchRow } from '../../../ui/layout/varnel-switch-row'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { DirectMessageGroup } from './direct-message-group'
import type { PersonalizationChoice } from './personalization-choice'
import { PersonalizationGroup } from './personalization-group'
import { PrivacySettingsController } from './privacy-settings-controller'
import styles from './privacy-settings-page.module.css'

function PrivacySettingsPage({ controller }: PageProps<PrivacySettingsController>) {
  const text = useText(VarnelPrivacySettingsPageText)
  const [personalization, messages] = [controller.personalization.value, controller.messages.value]
  // What stands below it would move under the finger, and the consent would take its place.
  const isSettled = !personalization || isKnown(personalization)
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24}>
      <VarnelSettingGroup>
        <VarnelSwitchRow
          title={text.usageDataTitle}
          subtitle={text.usageDataSubtitle}
          value={controller.usageData.value}
          onChanged={controller.setUsageData}
          data-key="privacy-usage-data"
        />
      </VarnelSettingGroup>
      {personalization && <Personalization choice={personalization} />}
      {messages && isSettled && <DirectMessageGroup choice={messages} />}
    </VarnelPage>
  )
}

const isKnown = ({ setting, failure }: PersonalizationChoice) => Boolean(setting.value.value || failure.value)

function Personalization({ choice }: { readonly choice: PersonalizationChoice }) {
  const text = useText(VarnelPrivacySettingsPageText)
  const ageBand = choice.ageBand.value
  return (
    <div>
      <PersonalizationGroup choice={choice} title={text.personalizationTitle} subtitle={text.personalizationSubtitle}>
        {ageBand && <AgeRow ageBand={ageBand} onTap={choice.changeAge} />}
      </PersonalizationGroup>
      {isKnown(choice) && (
        <div class={styles.link}>
          <PrivacyPolicyLink />
        </div>
      )}
    </div>
  )
}

function AgeRow({ ageBand, onTap }: { readonly ageBand: AgeBand; readonly onTap: () => void }) {
  const text = useText(AgeBandText)
  const statuses = {
    unknown: text.statusUnknown,
    under_16: text.statusUnder16,
    teen_16_17: text.statusTeen,
    adult: text.statusAdult,
  }
  const sources = {
    self_declared: text.sourceSelfDeclared,
    pilot_presumed: text.sourcePilotPresumed,
    support_corrected: text.sourceSupportCorrected,
  }
  return (
    <VarnelSettingRow
      title={text.rowTitle}
      subtitle={ageBand.source ? sources[ageBand.source] : undefined}
      value={statuses[ageBand.status]}
      onTap={onTap}
      data-key="privacy-age-band"
    />
  )
}

export default pageModule({ page: PrivacySettingsPage, controller: () => new PrivacySettingsController() })
