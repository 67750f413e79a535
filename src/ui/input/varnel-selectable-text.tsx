import type { ComponentChildren } from 'preact'
import { SelectionMenu } from './selection-menu'
import styles from './varnel-selectable-text.module.css'

export interface VarnelSelectableTextProps {
  /** A text, or styled parts of one. */
  readonly children: ComponentChildren
  readonly class?: string
  readonly onTap?: () => void
}

/** Text to read, select and copy. */
export function VarnelSelectableText({ children, class: own, onTap }: VarnelSelectableTextProps) {
  const look = own ? `${styles.text} ${own}` : styles.text
  return (
    <SelectionMenu>
      {onTap ? (
        // biome-ignore lint/a11y/useSemanticElements: text inside a button cannot be selected
        <div
          class={look}
          role="button"
          tabIndex={0}
          // The end of a selection is no tap.
          onClick={() => getSelection()?.isCollapsed && onTap()}
          onKeyDown={(event) => event.key === 'Enter' && onTap()}
        >
          {children}
        </div>
      ) : (
        <div class={look}>{children}</div>
      )}
    </SelectionMenu>
  )
}
