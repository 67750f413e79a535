import { useState } from 'preact/hooks'
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { PageProps } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { VarnelStatsCard } from '../../ui/layout/varnel-stats-card'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import type { BookDetailController } from './book-detail-controller'
import styles from './book-detail-stats.module.css'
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
          {!translated && !controller.localeLoads.failure.value && (
            <VarnelGhost>
              <Translations locales={['en']} />
            </VarnelGhost>
          )}
        </div>
      ) : (
        <VarnelStatsCard items={items} />
      )}
    </Section>
  )
}

interface LanguageJourneyProps {
  readonly from: string | null
  readonly to: string | null
}

/** From the language that the work was written in to the one in which it is read here. */
function LanguageJourney({ from, to }: LanguageJourneyProps) {
  const text = useText(VarnelBookAttributionText)
  const source = VarnelSupportedLanguage.fromLocale(from)
  const reading = VarnelSupportedLanguage.fromLocale(to)
  const ends = [
    ...(source ? [{ language: source, caption: text.sourceLanguageLabel }] : []),
    ...(reading && reading !== source ? [{ language: reading, caption: text.readingLanguageLabel }] : []),
  ]
  if (ends.length === 0) return null
  return (
    <dl class={styles.journey}>
      {ends.map(({ language, caption }, place) => (
        <div key={caption} class={place === 1 ? `${styles.end} ${styles.reading}` : styles.end}>
          <dt class={styles.caption}>{caption}</dt>
          <dd class={styles.language}>{VarnelSupportedLanguage.label(language)}</dd>
        </div>
      ))}
      {ends.length === 2 && (
        <div class={styles.arrow} aria-hidden="true">
          <VarnelIcon name="chevronRight" size={12} color="currentColor" />
        </div>
      )}
    </dl>
  )
}

const shownAtOnce = 5

/** The languages that the work can be read in besides its own. More than a few of them unfold when asked for. */
function Translations({ locales }: { readonly locales: readonly string[] }) {
  const text = useText(VarnelBookAttributionText)
  const [isOpen, setIsOpen] = useState(false)
  const languages = [...new Set(locales.flatMap((tag) => VarnelSupportedLanguage.fromLocale(tag) ?? []))]
  if (languages.length === 0) return <p class={`${styles.translations} ${styles.none}`}>{text.notTranslatedYet}</p>
  const chips = languages.map((language) => <VarnelLanguageChip key={language} language={language} />)
  if (languages.length <= shownAtOnce) {
    return (
      <div class={styles.translations}>
        <p class={styles.count}>{text.translatedCount(languages.length)}</p>
        <div class={styles.chips}>{chips}</div>
      </div>
    )
  }
  return (
    <VarnelPressable
      class={styles.translations}
      onTap={() => setIsOpen(!isOpen)}
      aria-expanded={isOpen}
      data-key="book-detail-translations"
    >
      <span class={styles.head}>
        <span class={styles.count}>{text.translatedCount(languages.length)}</span>
        <VarnelIcon name="chevronRight" size={12} color="var(--text-tertiary)" quarterTurns={isOpen ? 3 : 1} />
      </span>
      <span class={isOpen ? styles.chips : `${styles.chips} ${styles.folded}`}>{chips}</span>
    </VarnelPressable>
  )
}
