import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import styles from './varnel-setting-group.module.css'

export interface VarnelSettingGroupProps {
  readonly title?: string
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/** Settings that belong together, on one card. */
export function VarnelSettingGroup({ title, children, ...rest }: VarnelSettingGroupProps) {
  const titleId = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look of its own and is meant for forms.
    <div role="group" aria-labelledby={title && titleId} data-key={rest['data-key']}>
      {title && (
        <p id={titleId} class={styles.title}>
          {title}
        </p>
      )}
      <div class={styles.card}>{children}</div>
    </div>
  )
}
