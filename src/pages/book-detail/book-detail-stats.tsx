import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { PageProps } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelStatsCard } from '../../ui/layout/varnel-stats-card'
import type { BookDetailController } from './book-detail-controller'
import { LanguageJourney, Translations } from './languages'
import styles from './languages.module.css'
import { Section } from './section'

interface BookDetailStatsProps extends PageProps<BookDetailController> {
  readonly work: ReaderWorkDetailResponse
}

/** How many have read, kept and discussed the work; for one that was brought here, also how far it has travelled. */
export function BookDetailStats({ controller, work }: BookDetailStatsProps) {
  const text = useText(VarnelHomeBookDetailText)
  const items = [
    { label: text.readStatLabel, value: VarnelFormat.count(work.stats.readCount) },
    { label: text.bookshelfStatLabel, value: VarnelFormat.count(controller.bookshelfCount.value) },
    { label: text.commentStatLabel, value: VarnelFormat.count(controller.commentCount.value) },
  ]
  const translated = controller.translatedLocales.value
  return (
    <Section title={text.readingInfoTitle}>
      {work.attribution ? (
        <div class={styles.card}>
          <LanguageJourney from={work.sourceLocale} to={work.metadataLocale} />
          <VarnelStatsCard items={items} color="transparent" />
          {translated && <Translations locales={translated} />}
        </div>
      ) : (
        <VarnelStatsCard items={items} />
      )}
    </Section>
  )
}
