import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { VarnelSettingsPageText } from '../../text/groups/profile/settings-text'
import { useText } from '../../text/use-text'
import { useWidth } from '../../ui/layout/use-width'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import type { ThemeMode } from '../../ui/theme/theme'
import styles from './settings-theme-mode-row.module.css'

const modes: readonly ThemeMode[] = ['system', 'light', 'dark']

export interface SettingsThemeModeRowProps {
  readonly mode: ThemeMode
  readonly enabled?: boolean
  readonly onSelected: (mode: ThemeMode) => void
}

/** The choice of the colour theme: beside its title where both fit on a line, else below it. */
export function SettingsThemeModeRow({ mode, enabled = true, onSelected }: SettingsThemeModeRowProps) {
  const text = useText(VarnelSettingsPageText)
  const labels = [text.themeModeSystem, text.themeModeLight, text.themeModeDark]
  const row = useRef<HTMLDivElement>(null)
  const oneLine = useRef<HTMLDivElement>(null)
  const [fits, setFits] = useState(true)
  const width = useWidth(row)
  useLayoutEffect(() => setFits(oneLine.current!.offsetWidth <= width), [width, ...labels])

  const tabs = (size: 'dense' | 'regular') => (
    <VarnelTabs
      look="segmented"
      size={size}
      items={labels}
      index={modes.indexOf(mode)}
      onChanged={enabled ? (index) => onSelected(modes[index]!) : undefined}
      semanticLabel={text.themeTitle}
      data-key="settings-theme-mode"
    />
  )
  return (
    <div ref={row} class={styles.row}>
      <VarnelSettingRow title={text.themeTitle} trailing={fits && tabs('dense')} />
      {!fits && <div class={styles.below}>{tabs('regular')}</div>}
      <div ref={oneLine} class={styles.oneLine} aria-hidden="true" inert>
        <span>{text.themeTitle}</span>
        <VarnelTabs look="segmented" size="dense" items={labels} index={0} />
      </div>
    </div>
  )
}
