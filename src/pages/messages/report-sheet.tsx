import { signal } from '@preact/signals'
import type { DirectMessage } from '../../api/messages/direct-message'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { DirectMessageChatController } from './chat-controller'
import { DirectMessageImageView } from './direct-message-image-view'
import { messageTime } from './message-time'
import styles from './report-sheet.module.css'

type Ids = readonly string[]

/** The messages that a report is about, the newest first; nothing when the reader thinks better of it. */
export function chooseReported(chat: DirectMessageChatController, first?: string): Promise<Ids | undefined> {
  const chosen = signal<Ids>(first ? [first] : [])
  const toggle = (id: string) => {
    const others = chosen.peek().filter((it) => it !== id)
    chosen.value = others.length < chosen.peek().length ? others : [...others, id]
  }
  return VarnelSheet.show<Ids>(
    ({ close }) => {
      const text = useText(DirectMessageText)
      const { reportable } = chat.actions
      const reported = reportable.map(({ messageId }) => messageId).filter((id) => chosen.value.includes(id))
      const { older, loadOlder } = chat.history
      return (
        <div class={styles.sheet}>
          <VarnelSheetHeader title={text.reportChat} compact />
          <p class={styles.hint}>{text.reportSelectMessages}</p>
          <div class={styles.list}>
            {reportable.length === 0 && <VarnelPageState title={text.noReportTarget} compact />}
            {reportable.map((message) => (
              <Row
                key={message.messageId}
                message={message}
                chat={chat}
                isChosen={chosen.value.includes(message.messageId)}
                onTap={() => toggle(message.messageId)}
              />
            ))}
            {older.value !== 'end' && (
              <VarnelButton
                label={text.loadMore}
                variant="plain"
                size="large"
                loading={older.value === 'loading'}
                onPressed={() => void loadOlder()}
              />
            )}
          </div>
          <VarnelSheetFooter
            isBusy={false}
            other={{ label: text.cancel, onPress: () => close() }}
            main={{
              label: text.reportReviewSelection,
              onPress: reported.length > 0 ? () => close(reported) : undefined,
            }}
          />
        </div>
      )
    },
    { height: 480, padding: '32px 20px 20px' },
  )
}

interface RowProps {
  readonly message: DirectMessage
  readonly chat: DirectMessageChatController
  readonly isChosen: boolean
  readonly onTap: () => void
}

function Row({ message: { messageId, kind, text: said, sentAt, image }, chat, isChosen, onTap }: RowProps) {
  const text = useText(DirectMessageText)
  return (
    <VarnelPressable
      class={styles.row}
      pressedScale={0.99}
      onTap={onTap}
      role="checkbox"
      aria-checked={isChosen}
      data-key={`dm-report-${messageId}`}
    >
      {image && (
        <span class={styles.picture}>
          <DirectMessageImageView picture={chat.session.pictures.of(image.imageId).value} />
        </span>
      )}
      <span class={styles.words}>
        <span class={styles.said} dir="auto">
          {kind === 'image' ? text.previewImage : said}
        </span>
        {sentAt && <span class={styles.time}>{messageTime(sentAt)}</span>}
      </span>
      <span class={isChosen ? `${styles.box} ${styles.chosen}` : styles.box}>
        {isChosen && <VarnelIcon name="check" size={14} color="currentColor" />}
      </span>
    </VarnelPressable>
  )
}
