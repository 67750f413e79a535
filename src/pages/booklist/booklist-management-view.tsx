import type { CollectionDiscussionOpening } from '../../api/collections/discussion'
import { openCollectionManagers } from '../../common/booklists/collection-managers-sheet'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelCollectionManagePageText } from '../../text/groups/shelf/collection-manage-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import type { BooklistDetailController } from './booklist-detail-controller'
import styles from './booklist-management-view.module.css'

interface Props {
  readonly controller: BooklistDetailController
}

/** For the booklist's owner: who else keeps it, and whether its discussion opens. Folded, since that is seldom wanted. */
export function BooklistManagementView({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const manage = useText(VarnelCollectionManagePageText)
  const { core, management } = controller
  const isOpen = management.isUnfolded
  const opening = management.opening.value
  const { discussionOpening } = text
  const canInvite = core.isOwn.value && core.isTestServer
  if (!canInvite && !core.canManageDiscussion.value) return null
  const news =
    opening?.status === 'pending'
      ? VarnelSemantics.pair(discussionOpening.title, discussionOpening.status('pending'))
      : opening?.canApply && discussionOpening.apply
  return (
    <section class={styles.management}>
      <VarnelPressable
        class={styles.fold}
        pressedScale={0.99}
        aria-expanded={isOpen.value}
        onTap={() => {
          isOpen.value = !isOpen.value
        }}
        data-key="booklist-management"
      >
        <span class={styles.title}>{manage.title}</span>
        {!isOpen.value && news && <span class={styles.news}>{news}</span>}
        <VarnelIcon name="chevronRight" size={16} color="currentColor" quarterTurns={isOpen.value ? 3 : 1} />
      </VarnelPressable>
      {isOpen.value && (
        <>
          {core.canManageDiscussion.value && <OpeningPanel controller={controller} />}
          {canInvite && (
            <VarnelSettingRow
              title={text.managersTitle}
              onTap={() => void openCollectionManagers(core.collectionId)}
              data-key="booklist-managers"
            />
          )}
        </>
      )}
    </section>
  )
}

const statusNames = {
  not_open: 'notOpen',
  pending: 'pending',
  rejected: 'rejected',
  open: 'open',
  closed_by_owner: 'closedByOwner',
  closed_by_operator: 'closedByOperator',
  paused_not_public: 'pausedNotPublic',
} as const

/** Whether the discussion is open, what it takes, and the way to ask for it. */
function OpeningPanel({ controller }: Props) {
  const { discussionOpening: text } = useText(VarnelBooklistDetailPageText)
  const { management } = controller
  const opening = management.opening.value
  const error = management.applying.words
  if (!opening) {
    if (!management.openingFailure.value) return null
    return (
      <div class={styles.panel}>
        <p class={styles.status}>{text.title}</p>
        <p>{text.loadFailed}</p>
        <VarnelButton
          label={text.retry}
          variant="bordered"
          size="small"
          onPressed={() => void management.loadOpening()}
        />
      </div>
    )
  }
  const status = statusNames[opening.status]
  const isPrivate = opening.applyBlockedReason === 'not_public'
  const hint = text.hintFor(status, isPrivate)
  return (
    <div class={styles.panel} data-key="booklist-detail-discussion-opening">
      <p class={styles.status}>
        {text.title} · {text.status(status)}
      </p>
      {hint && <p>{hint}</p>}
      <Reason opening={opening} />
      {['notOpen', 'rejected', 'closedByOperator'].includes(status) && !isPrivate && (
        <ul class={styles.thresholds}>
          {(['items', 'subscribers', 'shares'] as const).map((kind) => {
            const { current, required, met } = opening[kind]
            return <li key={kind}>{text.threshold(kind, current, required, met)}</li>
          })}
        </ul>
      )}
      {error && (
        <p class={styles.error} role="alert">
          {error}
        </p>
      )}
      {opening.canApply && (
        <VarnelButton
          label={status === 'notOpen' ? text.apply : text.reapply}
          loading={management.applying.isBusy.value}
          onPressed={() => void management.apply()}
          data-key="booklist-detail-discussion-apply"
        />
      )}
    </div>
  )
}

/** Why the server has said no. */
function Reason({ opening }: { readonly opening: CollectionDiscussionOpening }) {
  const { discussionOpening: text } = useText(VarnelBooklistDetailPageText)
  const { status, rejection, closure } = opening
  const refusal = status === 'rejected' ? rejection : status === 'closed_by_operator' ? closure : null
  if (!refusal) return null
  const { reasonCode, note } = refusal
  return (
    <>
      {reasonCode && <p>{status === 'rejected' ? text.rejectReason(reasonCode) : text.closeReason(reasonCode)}</p>}
      {note && <p dir="auto">{text.note({ note })}</p>}
    </>
  )
}
