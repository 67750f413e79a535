import type { ComponentChildren } from 'preact'
import { useContext } from 'preact/hooks'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { SheetTitleId } from '../../ui/sheets/sheet-title-id'
import styles from './notice-body.module.css'

interface NoticeAction {
  readonly label: string
  readonly act: () => void
}

interface NoticeBodyProps {
  readonly title: string
  readonly children: ComponentChildren
  readonly primary: NoticeAction
  readonly secondary?: NoticeAction
  readonly 'data-key'?: string
}

/** A text that wants to be read, and what can be said to it. */
export const NoticeBody = ({ title, children, primary, secondary, ...rest }: NoticeBodyProps) => (
  <div class={styles.notice} data-key={rest['data-key']}>
    <h2 id={useContext(SheetTitleId)} class={styles.title}>
      {title}
    </h2>
    <div class={styles.text}>{children}</div>
    <div class={styles.actions}>
      <VarnelButton label={primary.label} onPressed={primary.act} size="large" />
      {secondary && <VarnelButton label={secondary.label} onPressed={secondary.act} variant="bordered" size="large" />}
    </div>
  </div>
)
