import { VarnelTag } from '../controls/varnel-tag'
import type { VarnelSupportedLanguage } from '../language/supported-language'
import { VarnelLanguageChip } from '../language/varnel-language-chip'
import styles from './profile-list-title.module.css'

export interface ProfileListTitleProps {
  readonly title: string
  readonly language: VarnelSupportedLanguage | null
  readonly status?: string | null
}

export const ProfileListTitle = ({ title, language, status }: ProfileListTitleProps) => (
  <div class={styles.row}>
    <span class={styles.title}>{title}</span>
    {language && <VarnelLanguageChip language={language} />}
    {status && <VarnelTag label={status} />}
  </div>
)
