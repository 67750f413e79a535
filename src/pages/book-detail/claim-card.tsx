import type { WorkAttribution } from '../../api/works/work-attribution'
import { openUserHomeCallback } from '../../common/users/open-user-home'
import type { PageProps } from '../../navigation/route'
import { copyText } from '../../platform/clipboard'
import { ignoreFailure } from '../../platform/failure'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import { VarnelSelectionPageText } from '../../text/groups/create-center/selection-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelQuoteCard } from '../../ui/layout/varnel-quote-card'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { BookDetailController } from './book-detail-controller'
import styles from './claim-card.module.css'

/** Where rights holders write to. */
const rightsContact = import.meta.env.VITE_RIGHTS_CONTACT

interface ClaimProps {
  readonly controller: BookDetailController
  readonly attribution: WorkAttribution
}

/** For a work that its author did not publish here: who that is, once they have said so, and what they can ask for. */
export function ClaimCard({ controller, attribution }: ClaimProps) {
  return (
    <section class={styles.card} data-key="book-detail-claim">
      {attribution.claimed ? (
        <Claimed controller={controller} attribution={attribution} />
      ) : (
        <Unclaimed controller={controller} attribution={attribution} />
      )}
      <div class={styles.takedown}>
        <TakedownButton controller={controller} />
      </div>
    </section>
  )
}

/** A work in the public domain can't be claimed, but somebody may know better whether it is. */
export function PublicDomainActions({ controller }: PageProps<BookDetailController>) {
  const text = useText(VarnelBookAttributionText)
  const copyContact = async () => {
    const isCopied = await copyText(rightsContact).then(() => true, ignoreFailure)
    // Where the device lets nothing be copied, the reader can still write it down.
    VarnelToast.show(isCopied ? textNow(VarnelSelectionPageText).emailCopied : rightsContact)
  }
  return (
    <div class={styles.publicDomain}>
      <TakedownButton controller={controller} />
      <VarnelButton
        label={text.copyrightContact}
        variant="plainQuiet"
        size="small"
        onPressed={() => void copyContact()}
        data-key="copyright-contact"
      />
    </div>
  )
}

function TakedownButton({ controller }: PageProps<BookDetailController>) {
  const { takedownAction } = useText(VarnelBookAttributionText)
  return (
    <VarnelButton
      label={takedownAction}
      variant="plainQuiet"
      size="small"
      onPressed={() => void controller.askForRights('takedown')}
      data-key="ask-takedown"
    />
  )
}

function Unclaimed({ controller, attribution }: ClaimProps) {
  const text = useText(VarnelBookAttributionText)
  const points = [
    ['comment', text.claimPointComments],
    ['clock', text.claimPointFree],
    ['flag', text.claimPointRemove],
  ] as const
  return (
    <>
      <div class={styles.words}>
        <p class={styles.eyebrow}>{text.claimEyebrow}</p>
        <h3 class={styles.title}>{text.claimTitle}</h3>
        <p class={styles.text}>{text.claimBody}</p>
      </div>
      <ul class={styles.points}>
        {points.map(([icon, point]) => (
          <li key={icon} class={styles.point}>
            <VarnelIcon name={icon} size={16} color="var(--text-secondary)" />
            {point}
          </li>
        ))}
      </ul>
      <VarnelButton
        label={attribution.hasPendingClaim ? text.claimPending : text.claimAction}
        variant="bordered"
        size="large"
        onPressed={attribution.hasPendingClaim ? undefined : () => void controller.askForRights('claim')}
        data-key="claim-work"
      />
    </>
  )
}

function Claimed({ controller, attribution }: ClaimProps) {
  const text = useText(VarnelBookAttributionText)
  const { claimedAuthor, originalAuthor, authorMessage, recommender } = attribution
  const name = claimedAuthor?.displayName ?? originalAuthor.trim()
  const isFollowing = controller.isFollowingAuthor.value
  const openHome = openUserHomeCallback(claimedAuthor?.userId ?? null)
  const identity = (
    <>
      {claimedAuthor && <VarnelAvatar name={name} imageUrl={claimedAuthor.avatarUrl} size={40} />}
      <span class={styles.who}>
        <span class={styles.name}>
          <bdi class={styles.nameText}>{name}</bdi>
          <VarnelIcon name="verified" state="active" size={12} />
        </span>
        <span class={styles.role}>{text.authorRole}</span>
      </span>
    </>
  )
  return (
    <>
      {name !== '' && (
        <div class={styles.author}>
          {openHome ? (
            <VarnelPressable class={styles.identity} onTap={openHome}>
              {identity}
            </VarnelPressable>
          ) : (
            <div class={styles.identity}>{identity}</div>
          )}
          {claimedAuthor && !claimedAuthor.isSelf && (
            <VarnelButton
              label={isFollowing ? text.following : text.follow}
              variant="bordered"
              size="small"
              aria-pressed={isFollowing}
              onPressed={() => void controller.toggleAuthorFollow()}
              data-key="follow-author"
            />
          )}
        </div>
      )}
      {authorMessage && <VarnelQuoteCard quote={authorMessage} />}
      {recommender && <p class={styles.role}>{text.authorFooter({ name: `@${recommender.displayName}` })}</p>}
    </>
  )
}
