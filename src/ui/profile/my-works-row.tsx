import { VarnelMyWorksPageText } from '../../text/groups/create-center/my-works-text'
import { useText } from '../../text/use-text'
import { VarnelTag } from '../controls/varnel-tag'
import { VarnelSupportedLanguage } from '../language/supported-language'
import { VarnelLanguageChip } from '../language/varnel-language-chip'
import { VarnelListCard } from '../layout/varnel-list-card'
import styles from './my-works-row.module.css'

export interface MyWorksRowProps {
  /** What the row shows of an author's work. */
  readonly work: {
    readonly title: string
    readonly creatorSummary: string
    readonly sourceLocale: string | null
    readonly chapterCount: number
  }
  /** Where the work stands, by the word that names its text; an unknown one is not shown. */
  readonly status: string | null
  readonly onTap?: () => void
}

export function MyWorksRow({ work, status, onTap }: MyWorksRowProps) {
  const text = useText(VarnelMyWorksPageText)
  const { title, creatorSummary } = work
  const statusText = text.statusLabel(status) ?? ''
  const chapters = text.chapters(work.chapterCount)
  return (
    <VarnelListCard semanticLabel={text.itemSemanticLabel({ title, status: statusText, chapters })} onTap={onTap}>
      <ProfileListTitle
        title={title}
        language={VarnelSupportedLanguage.fromLocale(work.sourceLocale)}
        status={statusText}
      />
      {creatorSummary.trim() && <p class={styles.summary}>{creatorSummary}</p>}
      <p class={styles.chapters}>{chapters}</p>
    </VarnelListCard>
  )
}

interface ProfileListTitleProps {
  readonly title: string
  readonly language: VarnelSupportedLanguage | null
  readonly status?: string | null
}

const ProfileListTitle = ({ title, language, status }: ProfileListTitleProps) => (
  <div class={styles.row}>
    <span class={styles.title}>{title}</span>
    {language && <VarnelLanguageChip language={language} />}
    {status && <VarnelTag label={status} />}
  </div>
)
