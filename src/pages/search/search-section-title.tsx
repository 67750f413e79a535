import { VarnelButton } from '../../ui/controls/varnel-button'
import styles from './search-section-title.module.css'

interface SearchSectionTitleProps {
  readonly title: string
  readonly subtitle?: string
  readonly action?: { readonly label: string; readonly onPress: () => void }
}

export const SearchSectionTitle = ({ title, subtitle, action }: SearchSectionTitleProps) => (
  <div class={styles.line}>
    <h2 class={styles.title}>{title}</h2>
    {subtitle && <span class={styles.subtitle}>{subtitle}</span>}
    {action && <VarnelButton label={action.label} variant="plain" size="small" onPressed={action.onPress} />}
  </div>
)
