import { VarnelSemantics } from '../../text/semantics'
import type { OnOffProps } from '../controls/on-off'
import { VarnelSwitch } from '../controls/varnel-switch'
import { VarnelSettingRow } from './varnel-setting-row'
import styles from './varnel-switch-row.module.css'

interface VarnelSwitchRowProps extends Omit<OnOffProps, 'semanticLabel'> {
  readonly title: string
  readonly subtitle?: string
}

/** A setting that is on or off. Stands where a `VarnelSettingRow` does. */
export const VarnelSwitchRow = ({ title, subtitle, ...onOff }: VarnelSwitchRowProps) => (
  <div class={styles.row}>
    <VarnelSettingRow
      title={title}
      titleMaxLines={5}
      subtitle={subtitle}
      subtitleMaxLines={null}
      minHeight={subtitle ? 72 : 56}
      enabled={onOff.onChanged !== undefined}
      trailing={<VarnelSwitch {...onOff} semanticLabel={subtitle ? VarnelSemantics.pair(title, subtitle) : title} />}
    />
  </div>
)
