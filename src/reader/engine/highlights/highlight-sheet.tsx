import { type ReadonlySignal, signal } from '@preact/signals'
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import type { ReaderHighlight } from '../../../api/reader/highlight'
import { sentWords } from '../../../common/sending/sent-words'
import type { Sent } from '../../../net/sent'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { VarnelReaderPageText } from '../../../text/groups/reader/page-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import type { TextElement } from '../../../ui/input/text-control'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelQuoteCard } from '../../../ui/layout/varnel-quote-card'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { type ReaderHighlightColor, readerHighlightColors } from '../../look/highlight-color'
import { copyReaderText } from '../selection/copy-reader-text'
import type { ReaderExplainMark } from '../values/explain-mark'
import styles from './highlight-sheet.module.css'
import type { ReaderHighlightSheetHost } from './highlight-sheet-host'

interface HighlightSheetOptions {
  readonly closeWhen?: ReadonlySignal<boolean>
  /** Starts with the keyboard open, for a reader who came to write a note. */
  readonly focusNote?: boolean
}

export const ReaderHighlightSheet = {
  /** The sheet of one highlight. Resolves to the explanation that the reader wants to see instead, if any. */
  show: (
    highlightId: string,
    host: ReaderHighlightSheetHost,
    { closeWhen, focusNote = false }: HighlightSheetOptions = {},
  ): Promise<ReaderExplainMark | undefined> =>
    VarnelSheet.show<ReaderExplainMark>(
      ({ close }) => <HighlightSheet id={highlightId} host={host} focusNote={focusNote} close={close} />,
      { height: 560, closeWhen },
    ),
}

interface HighlightSheetProps extends SheetContentProps<ReaderExplainMark> {
  readonly id: string
  readonly host: ReaderHighlightSheetHost
  readonly focusNote: boolean
}

type Change = 'color' | 'save' | 'delete'

function HighlightSheet({ id, host, focusNote, close }: HighlightSheetProps) {
  const text = useText(VarnelReaderHighlightText)
  const { highlight: title } = useText(VarnelReaderPageText)
  const explain = useText(VarnelReaderExplainText)
  const [running, setRunning] = useState<Change | null>(null)
  const stored = host.highlightById(id)
  const shown = useRef<{ readonly highlight: ReaderHighlight; readonly words: string } | null>(null)
  const hasDraft = shown.current !== null && host.noteDraft(shown.current.highlight).value !== ''
  if (stored) shown.current = { highlight: stored, words: host.groupText(stored) }
  // It leaves the store before the server has agreed to delete it. What was written on it can still be copied.
  else if (running !== 'delete' && !hasDraft) shown.current = null
  const isPending = stored?.isLocal ?? false
  const note = useMemo(() => signal(stored ? host.noteDraft(stored).peek() || host.groupNote(stored) : ''), [])
  const field = useRef<TextElement>(null)
  const sheet = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    if (focusNote) field.current?.focus({ preventScroll: true })
  }, [])

  if (!shown.current) return <VarnelPageState compact drawing="quill" title={text.deleted} />

  const { highlight, words } = shown.current
  const isFree = !isPending && running === null
  const draft = host.noteDraft(highlight)
  const explanation = host.overlappingExplanation?.(highlight)

  const run = async (change: Change, work: () => Promise<Sent<unknown>>, failed: string) => {
    setRunning(change)
    const trouble = sentWords(await work(), failed)
    if (trouble !== null) {
      setRunning(null)
      return VarnelToast.show(trouble)
    }
    if (change !== 'color') draft.value = ''
    if (change === 'delete') VarnelToast.show(text.deleted)
    // After the other changes the sheet closes: its buttons stay as they are while it slides away.
    if (change === 'color') setRunning(null)
    else close()
  }
  const recolor = (color: string) => run('color', () => host.updateColor(highlight, color), text.updateFailed)
  const save = () => run('save', () => host.updateNote(highlight, note.peek()), text.updateFailed)
  const remove = () => run('delete', () => host.delete(highlight), text.deleteFailed)
  const { share } = host
  return (
    <div ref={sheet} class={styles.sheet}>
      <VarnelSheetHeader title={title} />
      <div class={styles.content}>
        <VarnelQuoteCard quote={words} />
        {explanation && (
          <VarnelButton
            variant="plain"
            size="small"
            label={explain.view}
            onPressed={() => close(explanation)}
            data-key="reader-highlight-view-explanation"
          />
        )}
        {highlight.anchorStatus === 'orphaned' && <p class={styles.status}>{text.orphaned}</p>}
        {isPending && <p class={styles.status}>{text.pending}</p>}
        <ColorRow colorKey={highlight.colorKey} isEnabled={isFree} onChosen={recolor} />
        <VarnelInput
          text={note}
          inputRef={field}
          hint={text.notePlaceholder}
          minLines={3}
          maxLines={6}
          enabled={running !== 'save'}
          onChanged={(written) => {
            draft.value = written === host.groupNote(highlight) ? '' : written
          }}
          data-key="reader-highlight-note"
        />
      </div>
      <VarnelButton
        size="large"
        label={text.saveNote}
        onPressed={running === null ? save : undefined}
        loading={running === 'save'}
        data-key="reader-highlight-save"
      />
      <Actions
        onCopy={() => void copyReaderText(words)}
        onShare={share && (() => void share(highlight, words, sheet.current!.getBoundingClientRect()))}
        onDelete={isFree ? remove : undefined}
        isDeleting={running === 'delete'}
      />
    </div>
  )
}

interface ColorRowProps {
  readonly colorKey: string | null
  readonly isEnabled: boolean
  readonly onChosen: (color: ReaderHighlightColor) => void
}

const colors = Object.keys(readerHighlightColors) as ReaderHighlightColor[]

/** The colours of highlights, of which one is chosen. */
function ColorRow({ colorKey, isEnabled, onChosen }: ColorRowProps) {
  const text = useText(VarnelReaderHighlightText)
  const current = colors.find((color) => color === colorKey) ?? 'yellow'
  return (
    <div class={styles.colors}>
      <span class={styles.label}>{text.colorLabel}</span>
      {colors.map((color) => (
        <button
          key={color}
          type="button"
          class={styles.swatch}
          style={{ '--hue': readerHighlightColors[color] }}
          disabled={!isEnabled}
          aria-pressed={color === current}
          aria-label={text.colorName(color)}
          onClick={() => color !== current && onChosen(color)}
          data-key={`reader-highlight-color-${color}`}
        />
      ))}
    </div>
  )
}

interface ActionsProps {
  readonly onCopy: () => void
  /** Without it nothing is offered to share. */
  readonly onShare?: () => void
  /** Without it the button is disabled. */
  readonly onDelete?: () => void
  readonly isDeleting: boolean
}

function Actions({ onCopy, onShare, onDelete, isDeleting }: ActionsProps) {
  const text = useText(VarnelReaderHighlightText)
  const quiet = { variant: 'bordered', size: 'large' } as const
  return (
    <div class={styles.actions}>
      <VarnelButton {...quiet} label={text.copy} onPressed={onCopy} data-key="reader-highlight-copy" />
      {onShare && <VarnelButton {...quiet} label={text.share} onPressed={onShare} data-key="reader-highlight-share" />}
      <VarnelButton
        variant="danger"
        size="large"
        expand={false}
        label={text.delete}
        onPressed={onDelete}
        loading={isDeleting}
        data-key="reader-highlight-delete"
      />
    </div>
  )
}
