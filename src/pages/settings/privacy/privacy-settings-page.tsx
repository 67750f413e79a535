import type { AgeBand } from '../../../api/auth/age-band'
import { PrivacyPolicyLink } from '../../../common/legal/policy-link'
import { type PageProps, pageModule } from '../../../navigation/route'
import { AgeBandText } from '../../../text/groups/account/age-band-text'
import { VarnelPrivacySettingsPageText } from '../../../text/groups/profile/privacy-settings-text'
import { VarnelInlineError } from '../../../text/inline-error'
import { useText } from '../../../text/use-text'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSwitchRow } from '../../../ui/layout/varnel-switch-row'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { PersonalizationBlockedHint, PersonalizationNoticeCard } from '../personalization-cards'
import type { PersonalizationChoice } from './personalization-choice'
import { PrivacySettingsController } from './privacy-settings-controller'
import styles from './privacy-settings-page.module.css'

function PrivacySettingsPage({ controller }: PageProps<PrivacySettingsController>) {
  const text = useText(VarnelPrivacySettingsPageText)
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
      {controller.personalization && <PersonalizationGroup choice={controller.personalization} />}
    </VarnelPage>
  )
}

function PersonalizationGroup({ choice }: { readonly choice: PersonalizationChoice }) {
  const text = useText(VarnelPrivacySettingsPageText)
  const settings = choice.setting.value.value
  if (!settings && choice.failure.value) {
    const retry = { label: text.retry, onPress: choice.load }
    return <VarnelPageState title={text.loadFailed} action={retry} compact />
  }
  if (!settings) return <PrivacySettingsGroupSkeleton />
  const { personalizationBlockedReason: reason, personalizationEnabled } = settings
  const { sending } = choice.setting
  const isBusy = sending.isBusy.value
  const ageBand = choice.ageBand.value
  return (
    <section class={styles.group}>
      {reason === 'notice_pending' && (
        <PersonalizationNoticeCard isBusy={isBusy} onConfirm={choice.acknowledgeNotice} />
      )}
      <VarnelSettingGroup>
        {ageBand && <AgeRow ageBand={ageBand} onTap={choice.changeAge} />}
        <VarnelSwitchRow
          title={text.personalizationTitle}
          subtitle={text.personalizationSubtitle}
          value={personalizationEnabled}
          onChanged={reason ? undefined : choice.choose}
          data-key="privacy-personalization"
        />
      </VarnelSettingGroup>
      <PersonalizationBlockedHint reason={reason} onConfirmAge={ageBand ? choice.changeAge : undefined} />
      <div class={styles.link}>
        <PrivacyPolicyLink />
      </div>
      {sending.error.value && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(sending.error.value)}
        </p>
      )}
    </section>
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

export const PrivacySettingsGroupSkeleton = () => (
  <VarnelSkeletonGroup>
    <VarnelSkeleton height={72} radius="var(--radius-lg)" />
  </VarnelSkeletonGroup>
)

export default pageModule({ page: PrivacySettingsPage, controller: () => new PrivacySettingsController() })
