import { useSignal } from '@preact/signals'
import type { CollectionNotice } from '../../api/collections/notices-and-tags'
import { sentWords } from '../../common/sending/sent-words'
import { openSheetForm, type SheetForm, SheetFormBody } from '../../common/sending/sheet-form'
import { VarnelFormat } from '../../text/format'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSelectableText } from '../../ui/input/varnel-selectable-text'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './booklist-notice-views.module.css'
import type { BooklistNotices, NoticeText } from './booklist-notices'

interface NoticesProps {
  readonly notices: BooklistNotices
}

/** The newest notice in one line; for the booklist's keepers also where there is none yet. */
export function BooklistNoticeBar({ notices }: NoticesProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const { enabled, canManage, items } = notices.list.value
  const latest = items[0]
  if (!latest && !(enabled && canManage)) return null
  const title = latest?.title ?? text.noticeEmptyEntry
  return (
    <VarnelPressable
      class={styles.bar}
      onTap={() => void openNotices(notices)}
      aria-label={`${text.notice} ${title}`}
      data-key="booklist-detail-notice"
    >
      <span class={styles.badge}>
        <VarnelIcon name="bell" size={12} color="currentColor" />
        {text.notice}
      </span>
      <span class={latest ? styles.latest : `${styles.latest} ${styles.empty}`} dir="auto">
        {title}
      </span>
      {latest?.publishedAt && <span class={styles.time}>{VarnelFormat.relativeTime(latest.publishedAt)}</span>}
      <VarnelIcon name="chevronRight" size={12} color="var(--text-tertiary)" />
    </VarnelPressable>
  )
}

/** What the reader wants to do with a notice, or without one to write another. */
type Wish = { readonly notice: CollectionNotice | null; readonly withdraws?: boolean }

async function openNotices(notices: BooklistNotices): Promise<void> {
  const isEmpty = notices.list.peek().items.length === 0
  const wish: Wish | undefined = isEmpty
    ? { notice: null }
    : await VarnelSheet.show<Wish>(({ close }) => <NoticeList notices={notices} onWish={close} />, {
        height: 578,
        padding: '32px 20px 20px',
      })
  if (wish?.notice && wish.withdraws) await withdraw(notices, wish.notice)
  else if (wish) await edit(notices, wish.notice)
}

async function edit(notices: BooklistNotices, notice: CollectionNotice | null): Promise<void> {
  const isSaved = await openSheetForm(notices.writing(notice), ({ form }) => <NoticeEditor {...{ form, notice }} />)
  if (isSaved && !notice) VarnelToast.show(textNow(VarnelBooklistDetailPageText).noticePublished)
}

async function withdraw(notices: BooklistNotices, notice: CollectionNotice): Promise<void> {
  const text = textNow(VarnelBooklistDetailPageText)
  const agreed = await VarnelSheet.confirm({
    title: text.noticeWithdrawTitle,
    message: text.noticeWithdrawMessage,
    confirmLabel: text.noticeWithdraw,
    cancelLabel: textNow(VarnelCommentItemText).deleteCancel,
    danger: true,
  })
  if (!agreed) return
  VarnelToast.show(sentWords(await notices.withdraw(notice), text.noticeFailed) ?? text.noticeWithdrawn)
}

function NoticeList({ notices, onWish }: NoticesProps & { readonly onWish: (wish: Wish) => void }) {
  const text = useText(VarnelBooklistDetailPageText)
  const item = useText(VarnelCommentItemText)
  const { items, canManage } = notices.list.value
  return (
    <>
      <div class={styles.head}>
        <VarnelSheetHeader title={text.noticeTitle} compact />
        {canManage && (
          <VarnelButton
            label={text.noticePublish}
            variant="bordered"
            size="small"
            onPressed={() => onWish({ notice: null })}
            data-key="booklist-notice-publish"
          />
        )}
      </div>
      <div class={styles.list} tabIndex={-1}>
        {items.length === 0 && <VarnelPageState drawing="letter" title={text.noticeEmpty} compact />}
        {items.map((notice) => (
          <article key={notice.noticeId} class={styles.notice}>
            <h3 class={styles.title} dir="auto">
              {notice.title}
            </h3>
            {notice.publishedAt && (
              <p class={styles.time}>
                {notice.editedAt
                  ? item.timeEdited({ time: VarnelFormat.relativeTime(notice.publishedAt) })
                  : VarnelFormat.relativeTime(notice.publishedAt)}
              </p>
            )}
            <VarnelSelectableText class={styles.body}>
              <p dir="auto">{notice.body}</p>
            </VarnelSelectableText>
            {canManage && (
              <div class={styles.actions}>
                <VarnelButton
                  label={item.edit}
                  variant="plainQuiet"
                  size="small"
                  onPressed={() => onWish({ notice })}
                />
                <VarnelButton
                  label={text.noticeWithdraw}
                  variant="plainQuiet"
                  size="small"
                  onPressed={() => onWish({ notice, withdraws: true })}
                />
              </div>
            )}
          </article>
        ))}
      </div>
    </>
  )
}

const longestTitle = 80
const longestNotice = 300

/** The blanks that the server cuts off as well; it counts no-break spaces as letters. */
const blanks = '[\\t-\\r\\x1c- \\u1680\\u2000-\\u2006\\u2008-\\u200a\\u2028\\u2029\\u205f\\u3000]+'
const aroundNotice = new RegExp(`^${blanks}|${blanks}$`, 'g')

export const trimNotice = (text: string): string => text.replace(aroundNotice, '')

interface NoticeEditorProps {
  readonly form: SheetForm<NoticeText, CollectionNotice>
  /** None to write a new one. */
  readonly notice: CollectionNotice | null
}

function NoticeEditor({ form, notice }: NoticeEditorProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const { editCounter } = useText(VarnelCommentItemText)
  const title = useSignal(notice?.title ?? '')
  const body = useSignal(notice?.body ?? '')
  const [sentTitle, sentBody] = [trimNotice(title.value), trimNotice(body.value)]
  const titleLength = [...sentTitle].length
  const length = titleLength + [...sentBody].length
  const canSave = titleLength > 0 && titleLength <= longestTitle && length > titleLength && length <= longestNotice
  const enabled = !form.sender.isBusy.value
  form.isChanged = () => title.peek() !== (notice?.title ?? '') || body.peek() !== (notice?.body ?? '')
  return (
    <SheetFormBody
      form={form}
      title={notice ? text.noticeEditTitle : text.noticePublish}
      sendLabel={text.noticeSave}
      onSend={canSave ? () => void form.send({ title: sentTitle, body: sentBody }) : undefined}
      data-key="booklist-notice-save"
    >
      <VarnelInput
        text={title}
        hint={text.noticeTitleHint}
        textInputAction="next"
        enabled={enabled}
        onChanged={form.sender.forgetError}
        data-key="booklist-notice-title"
      />
      <Counter isOver={titleLength > longestTitle}>
        {editCounter({ current: `${titleLength}`, max: `${longestTitle}` })}
      </Counter>
      <VarnelInput
        text={body}
        hint={text.noticeBodyHint}
        height={180}
        enabled={enabled}
        onChanged={form.sender.forgetError}
        data-key="booklist-notice-body"
      />
      <Counter isOver={length > longestNotice}>{text.noticeTotalLength({ current: `${length}` })}</Counter>
    </SheetFormBody>
  )
}

const Counter = ({ isOver, children }: { readonly isOver: boolean; readonly children: string }) => (
  <p class={isOver ? `${styles.counter} ${styles.over}` : styles.counter}>{children}</p>
)
