import { VarnelMyWorksPageText } from '../../text/groups/create-center/my-works-text'
import { useText } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../language/supported-language'
import { VarnelListCard } from '../layout/varnel-list-card'
import styles from './my-works-row.module.css'
import { ProfileListTitle } from './profile-list-title'

export interface MyWorksRowProps {
  /** What the row shows of an author's work. */
  readonly work: {
    readonly title: string
    readonly creatorSummary: string
    readonly sourceLocale: string | null
    readonly chapterCount: number
  }
  /** Where the work stands, by the word that names its text; an unknown one is not shown. */
  readonly status: string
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
