import type { ComponentChildren } from 'preact'
import { VarnelGlassIconButton } from './varnel-glass-icon-button'
import { VarnelGlassSurface } from './varnel-glass-surface'
import styles from './varnel-glass-top-bar.module.css'

export interface VarnelGlassTopBarProps {
  readonly children: ComponentChildren
  readonly searchLabel: string
  readonly onSearch: () => void
  readonly notificationsLabel: string
  readonly onNotifications: () => void
  readonly unreadCount: number
}

/** Floats over the pages of a tab: search, what the page is about, notifications. */
export const VarnelGlassTopBar = (props: VarnelGlassTopBarProps) => (
  <div class={styles.bar}>
    <VarnelGlassIconButton label={props.searchLabel} icon="search" onTap={props.onSearch} />
    <div class={styles.center}>
      <VarnelGlassSurface>{props.children}</VarnelGlassSurface>
    </div>
    <VarnelGlassIconButton
      label={props.notificationsLabel}
      icon="bell"
      onTap={props.onNotifications}
      count={props.unreadCount}
    />
  </div>
)

/** Around the floating bar. */
VarnelGlassTopBar.floatingPadding = '8px 20px'

/** What a page leaves free above its content, in pixels, so that the bar covers none of it. */
VarnelGlassTopBar.floatingClearance = 60
