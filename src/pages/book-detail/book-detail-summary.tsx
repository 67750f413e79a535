import type { ReaderWorkDetailResponse } from '../../api/works/reader-work'
import type { WorkAttributionUser } from '../../api/works/work-attribution'
import { openUserHomeCallback } from '../../common/users/open-user-home'
import { VarnelBookDetailPageText } from '../../text/groups/book-detail/book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelQuoteCard } from '../../ui/layout/varnel-quote-card'
import styles from './book-detail-summary.module.css'

/** What the work is about, and what somebody of name says of it. */
export function BookDetailSummary({ work }: { readonly work: ReaderWorkDetailResponse }) {
  const text = useText(VarnelBookDetailPageText)
  const { summary, endorsement, metadataLocale } = work
  const paragraphs = summary
    .split(/\n\s*\n/)
    .map((paragraph) => paragraph.trim())
    .filter((paragraph) => paragraph !== '')
  if (paragraphs.length === 0 && !endorsement?.quote) return null
  return (
    <section class={styles.summary} data-key="book-detail-summary">
      {paragraphs.map((paragraph, index) => (
        <p key={index} class={styles.paragraph} lang={metadataLocale ?? undefined} dir="auto">
          {paragraph}
        </p>
      ))}
      {endorsement?.quote && (
        <VarnelQuoteCard
          quote={endorsement.quote}
          signature={text.endorsementSignature({ name: endorsement.endorserName })}
          source={endorsement.endorserTitle}
        />
      )}
    </section>
  )
}

/** Thanks to whoever asked for the work before anybody else did. */
export function FirstWisher({ user }: { readonly user: WorkAttributionUser }) {
  const text = useText(VarnelBookDetailPageText)
  const onTap = openUserHomeCallback(user.userId)
  const line = (
    <>
      <VarnelIcon name="sparkle" size={14} color="var(--text-tertiary)" />
      <span class={styles.wisherName}>{text.attribution.firstWisher({ name: user.displayName })}</span>
    </>
  )
  if (!onTap) return <p class={styles.wisher}>{line}</p>
  return (
    <VarnelPressable class={styles.wisher} roomy onTap={onTap}>
      {line}
    </VarnelPressable>
  )
}
