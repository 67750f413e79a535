/*
 * Lists the lesser facts about a loaded work: subtitle, original and other titles, byline, tags
 * and the way to report it. Each line is worked out from the response first and left out when it
 * has nothing to add to the title shown. The titles carry the language they are written in where
 * the work names it, so that the browser can pick fitting glyphs and speech.
 */
import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { readerTrialBoundaryLabel } from '../../common/works/trial-boundary-label'
import type { PageProps } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { SafetyText } from '../../text/groups/account/safety-text'
import { otherTitles, VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { VarnelReaderText } from '../../text/groups/reader/reader-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import type { BookDetailController } from './book-detail-controller'
import { Byline } from './where-it-is-from'
import styles from './work-facts.module.css'

interface WorkFactsProps extends PageProps<BookDetailController> {
  readonly work: ReaderWorkDetailResponse
}

/** What else the work is called, and what kind of work it is. Below the buttons: these must not move when it comes. */
export function WorkFacts({ controller, work }: WorkFactsProps) {
  const text = useText(VarnelBookDetailPageText)
  const { report } = useText(SafetyText)
  const title = VarnelFormat.bareTitle(work.title)
  // A missing subtitle becomes an empty one, which is not drawn. Neither is one that equals the
  // title once both are bare.
  const subtitle = VarnelFormat.bareTitle(work.subtitle ?? '')
  const original = originalTitleLine(work, title)
  const others = otherTitles(text, {
    shown: title,
    original: work.originalTitle ?? '',
    alternate: work.alternateTitles,
  })
  // May be missing, and then the report button is left out.
  const onReport = openSafetyCallback('work', work.workId)
  return (
    <div class={styles.facts}>
      {subtitle && subtitle !== title && (
        <p class={styles.subtitle} lang={work.metadataLocale ?? undefined}>
          {subtitle}
        </p>
      )}
      {original && (
        <p class={styles.titles} lang={work.sourceLocale ?? undefined}>
          {original}
        </p>
      )}
      {others && <p class={styles.titles}>{others}</p>}
      {work.attribution && <Byline controller={controller} attribution={work.attribution} />}
      <div class={styles.tags}>
        {tagsOf(work).map((tag) => (
          <VarnelTag key={tag} label={tag} />
        ))}
        {onReport && (
          <span class={styles.report}>
            <VarnelButton
              label={report}
              variant="plainQuiet"
              size="small"
              onPressed={onReport}
              data-key="report-work"
            />
          </span>
        )}
      </div>
    </div>
  )
}

/**
 * Gives the original title with its romanized form, but doesn't repeat the title shown. With
 * "Winter" shown, "Зима" and "Zima" give "Зима (Zima)". With "Зима" shown, only "Zima" is left. If
 * just one of the two is known it stands alone, without brackets.
 */
function originalTitleLine({ originalTitle, originalTitleRomanized }: ReaderWorkDetailResponse, shown: string) {
  const original = originalTitle === shown ? null : originalTitle
  if (!original || !originalTitleRomanized) return original || originalTitleRomanized
  return `${original} (${originalTitleRomanized})`
}

function tagsOf(work: ReaderWorkDetailResponse): readonly string[] {
  const status =
    work.serializationStatus && useText(VarnelHomeBookDetailText).serializationStatus(work.serializationStatus)
  const trial = readerTrialBoundaryLabel(useText(VarnelReaderText), work.accessStatus, work.trialBoundary)
  // Sets the order on the page: categories, series, status, trial, then the free tags.
  const tags = [...work.categoryLabels, work.seriesLabel, status, trial, ...work.tagLabels]
  // The flatMap drops missing and empty labels, and the Set keeps the first of equal ones:
  // "Fantasy", null, "Fantasy", "Magic" end as "Fantasy", "Magic". The labels must differ because
  // each one is also its tag's key.
  return [...new Set(tags.flatMap((tag) => tag || []))]
}
