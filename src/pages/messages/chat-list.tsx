import {
  defaultRangeExtractor,
  elementScroll,
  observeElementOffset,
  observeElementRect,
  type Range,
  Virtualizer,
} from '@tanstack/virtual-core'
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import { closeKeyboard } from '../../platform/screen'
import { DirectMessageText } from '../../text/groups/messages/direct-message-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import type { DirectMessageChatController } from './chat-controller'
import styles from './chat-list.module.css'
import { ChatMessage, ChatNote } from './chat-message'
import type { ChatRow } from './chat-rows'

/** This near to an end the reader counts as being there, in pixels. */
const nearEnd = 48
const nearStart = 240

/** What stands above the first message while there are older ones. No line: it would be what stays in place. */
const olderHeight = 44

type Line = ChatRow | { readonly key: 'hint'; readonly gap: number }

type ElementRef = { readonly current: HTMLDivElement | null }

interface ChatListProps {
  readonly chat: DirectMessageChatController
}

/**
 * Everything that was said. It grows at both ends: what is in sight stays where it is, unless the reader is at the newest
 * message and a newer one comes.
 */
export function ChatList({ chat }: ChatListProps) {
  const { history, rows, isAwaitingReply, sending } = chat
  const hasOlder = history.older.value !== 'end'
  const lines = useMemo(
    (): readonly Line[] => (isAwaitingReply.value ? [...rows.value, { key: 'hint', gap: 12 }] : rows.value),
    [rows.value, isAwaitingReply.value],
  )
  const scroller = useRef<HTMLDivElement>(null)
  const virtualizer = useVirtualizer(scroller, lines, hasOlder ? olderHeight : 0)

  const scrollToEnd = (behavior: ScrollBehavior = 'auto') => virtualizer.scrollToEnd({ behavior })
  const height = useRef(Number.POSITIVE_INFINITY)
  const follow = () => {
    const { clientHeight } = scroller.current!
    // The keyboard takes room from below. While it gives that back, the reader may already be scrolling.
    const hasLostRoom = clientHeight < height.current
    height.current = clientHeight
    if (hasLostRoom && chat.isAtEnd.peek()) scrollToEnd()
    else chat.isAtEnd.value = virtualizer.isAtEnd(nearEnd)
    if (scroller.current!.scrollTop < nearStart && history.older.peek() === 'more') void history.loadOlder()
  }
  useLayoutEffect(() => scrollToEnd(), [sending.sentCount.value])
  // Also after every change: the first messages may not fill the screen.
  useLayoutEffect(follow)
  useLayoutEffect(() => {
    const observer = new ResizeObserver(follow)
    observer.observe(scroller.current!)
    return () => observer.disconnect()
  }, [])

  return (
    <div class={styles.frame}>
      <div
        ref={scroller}
        class={styles.scroller}
        onScroll={follow}
        tabIndex={-1}
        onTouchMove={closeKeyboard}
        data-key="direct-message-list"
      >
        <div class={styles.lines} style={{ height: `${virtualizer.getTotalSize()}px` }}>
          {hasOlder && <Older chat={chat} />}
          {virtualizer.getVirtualItems().map(({ key, index, start }) => (
            <div
              key={key}
              ref={virtualizer.measureElement}
              data-index={index}
              class={styles.line}
              style={{ transform: `translateY(${start}px)`, paddingTop: `${lines[index]!.gap}px` }}
            >
              <LineView line={lines[index]!} chat={chat} />
            </div>
          ))}
        </div>
      </div>
      {chat.hasNewBelow.value && <NewBelow onTap={() => scrollToEnd('smooth')} />}
    </div>
  )
}

function useVirtualizer(scroller: ElementRef, lines: readonly Line[], paddingStart: number) {
  const [, redraw] = useState(0)
  const options = {
    count: lines.length,
    getItemKey: useCallback((index: number) => lines[index]!.key, [lines]),
    getScrollElement: () => scroller.current,
    estimateSize: () => 56,
    paddingStart,
    observeElementRect,
    observeElementOffset,
    scrollToFn: elementScroll,
    onChange: () => redraw((count) => count + 1),
    rangeExtractor: withFocused(scroller),
    overscan: 8,
    anchorTo: 'end',
    followOnAppend: true,
    scrollEndThreshold: nearEnd,
  } as const
  const virtualizer = useMemo(() => new Virtualizer<HTMLDivElement, HTMLDivElement, string>(options), [])
  virtualizer.setOptions(options)
  useLayoutEffect(() => virtualizer._didMount(), [])
  useLayoutEffect(() => virtualizer._willUpdate())
  return virtualizer
}

/** What holds the focus stays, or the keyboard would lose its place. */
const withFocused =
  (scroller: ElementRef) =>
  (range: Range): number[] => {
    const indexes = defaultRangeExtractor(range)
    const focused = document.activeElement?.closest<HTMLElement>('[data-index]')
    const index = focused && scroller.current?.contains(focused) ? Number(focused.dataset.index) : null
    if (index === null || index >= range.count || indexes.includes(index)) return indexes
    return [...indexes, index].sort((one, other) => one - other)
  }

function LineView({ line, chat }: ChatListProps & { readonly line: Line }) {
  const { awaitingReply } = useText(DirectMessageText)
  return 'side' in line ? <ChatMessage row={line} chat={chat} /> : <ChatNote>{awaitingReply}</ChatNote>
}

function Older({ chat: { history } }: ChatListProps) {
  const { loadOlderFailed } = useText(DirectMessageText)
  return (
    <div class={styles.older} style={{ height: `${olderHeight}px` }}>
      {history.older.value === 'failed' ? (
        <VarnelButton label={loadOlderFailed} variant="plain" size="small" onPressed={() => void history.loadOlder()} />
      ) : (
        <VarnelSpinner size={20} />
      )}
    </div>
  )
}

function NewBelow({ onTap }: { readonly onTap: () => void }) {
  const { newMessages } = useText(DirectMessageText)
  return (
    <div class={styles.newBelow} role="status">
      <VarnelButton label={newMessages} size="small" onPressed={onTap} data-key="direct-message-new-messages" />
    </div>
  )
}
