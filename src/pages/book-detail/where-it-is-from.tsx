/*
 * Shows where a work comes from, twice over: as a card of rows with author, source and
 * recommender, and as a short byline. Both draw from the same attribution and send a tap on the
 * source to the controller's openSource. The card gets its words for the source from
 * workSourceLabel, which is exported because the sheet for claiming a work shows the same words. A
 * row is pressable only when it is given something to do.
 */
import type { ComponentChildren } from 'preact'
import type { WorkAttribution } from '../../api/works/work-attribution'
import { openUserHomeCallback } from '../../common/users/open-user-home'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { BookDetailController } from './book-detail-controller'
import { Section } from './section'
import styles from './where-it-is-from.module.css'

interface AttributionProps {
  readonly controller: BookDetailController
  readonly attribution: WorkAttribution
}

/**
 * Pads to two places: 7 becomes "07" and 12 stays "12". Months reach it with 1 added, since
 * getMonth counts from 0 and gives 2 for March.
 */
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The day where the reader is, as "2024-03-07". */
const attributionDate = (time: Date): string =>
  `${time.getFullYear()}-${twoDigits(time.getMonth() + 1)}-${twoDigits(time.getDate())}`

/** Names the place that a work was taken from, as far as it is known. */
export function workSourceLabel(text: VarnelBookAttributionText, attribution: WorkAttribution): string | null {
  // The platform comes first, with the year if there is one. Without a platform the year stands
  // alone, so 1998 gives "1998", and the note is used only when both are missing. The result is
  // null when there is no note either.
  const { sourcePlatform: platform, sourceYear: year, sourceNote } = attribution
  if (!platform) return year === null ? sourceNote : String(year)
  return year === null ? platform : text.sourceWithYear({ platform, year: String(year) })
}

/** Who wrote the work, where it was found and who brought it here. */
export function WhereItIsFrom({ controller, attribution }: AttributionProps) {
  const text = useText(VarnelBookAttributionText)
  const { recommender, recommendedAt, sourceUri, isPublicDomain } = attribution
  // Stays undefined without an address, which makes the source a plain row without a chevron.
  const openSource = sourceUri ? () => void controller.openSource() : undefined
  // A source with an address but no label still gets a row, named by the general words for the
  // link. With neither, this is undefined and the row is left out.
  const source = workSourceLabel(text, attribution) ?? (openSource && text.sourceLink)
  return (
    <Section
      title={text.sectionTitle}
      trailing={<VarnelTag muted label={isPublicDomain ? text.publicDomainCollectionTag : text.nonCommercialTag} />}
      data-key="book-detail-attribution"
    >
      <div class={styles.card}>
        <Row label={text.originalAuthorLabel}>
          <Value>{attribution.originalAuthor}</Value>
          <VarnelTag muted label={claimLabel(text, attribution)} />
        </Row>
        {source && (
          <Row label={text.sourceLabel} onTap={openSource}>
            <Value>{source}</Value>
          </Row>
        )}
        {recommender && (
          <Row
            label={isPublicDomain ? text.lighterLabel : text.recommenderLabel}
            onTap={openUserHomeCallback(recommender.userId)}
          >
            <Value>@{recommender.displayName}</Value>
            {recommendedAt && (
              <span class={styles.date}>{text.recommendedOn({ date: attributionDate(recommendedAt) })}</span>
            )}
          </Row>
        )}
      </div>
    </Section>
  )
}

/**
 * The order decides: a work in the public domain is labelled so whatever its claim says. Otherwise
 * an unclaimed work is named as such, and a claimed one shows the day, or just the author's role
 * when no day is known.
 */
function claimLabel(text: VarnelBookAttributionText, { isPublicDomain, claimed, claimedAt }: WorkAttribution): string {
  if (isPublicDomain) return text.publicDomainTag
  if (!claimed) return text.unclaimed
  return claimedAt ? text.claimedOn({ date: attributionDate(claimedAt) }) : text.authorRole
}

/**
 * The bdi element keeps the writing direction of a name to itself, so a right-to-left name doesn't
 * reorder the label or tag beside it.
 */
const Value = ({ children }: { readonly children: ComponentChildren }) => <bdi class={styles.value}>{children}</bdi>

interface RowProps {
  readonly label: string
  readonly onTap?: () => void
  readonly children: ComponentChildren
}

function Row({ label, onTap, children }: RowProps) {
  const content = (
    <>
      <span class={styles.label}>{label}</span>
      <span class={styles.values}>
        {children}
        {onTap && <VarnelIcon name="chevronRight" size={12} color="var(--text-tertiary)" />}
      </span>
    </>
  )
  // Without a tap the same content goes into a plain div, so that it isn't offered as a control.
  if (!onTap) return <div class={styles.row}>{content}</div>
  return (
    <VarnelPressable class={styles.row} pressedScale={0.99} onTap={onTap}>
      {content}
    </VarnelPressable>
  )
}

/** Below the author's name: who brought the work here, and the way to where it was found. */
export function Byline({ controller, attribution }: AttributionProps) {
  const text = useText(VarnelBookAttributionText)
  const { recommender, sourceUri } = attribution
  // Leaves no empty box behind. A source known only by platform, year or note doesn't count here,
  // since the byline offers nothing but the link.
  if (!recommender && !sourceUri) return null
  return (
    <div class={styles.byline}>
      {recommender && (
        <span>
          {text.recommenderPrefix} <bdi class={styles.name}>@{recommender.displayName}</bdi>
        </span>
      )}
      {sourceUri && (
        <VarnelPressable class={styles.source} roomy onTap={() => void controller.openSource()} role="link">
          {text.sourceLink}
        </VarnelPressable>
      )}
    </div>
  )
}
