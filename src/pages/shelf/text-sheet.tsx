import { signal } from '@preact/signals'
import type { Sending } from '../../common/sending/sending'
import { PageController } from '../../navigation/page-controller'
import { ContentTextLimits } from '../../text/content-text-limits'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import { type SheetContentProps, VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import styles from './text-sheet.module.css'

interface TextSheetOptions<T> {
  readonly title: string
  readonly body?: string
  readonly hint?: string
  /** What stands there already. */
  readonly initial?: string
  readonly maxLength?: number
  readonly lines?: number
  readonly submitLabel: string
  /** Said while nothing is written. */
  readonly required?: string
  readonly sending: Sending<string, T>
  /** Before the name of each part, for tests. */
  readonly keyPrefix: string
}

class TextSheetController extends PageController {
  readonly text

  constructor(private readonly initial: string) {
    super()
    this.text = signal(initial)
  }

  override hasChanges(): boolean {
    return this.text.peek().trim() !== this.initial
  }
}

/** Lets the reader write one short text and sends it. Gives what the server answered; nothing when they leave it. */
export function sendText<T>(options: TextSheetOptions<T>): Promise<T | undefined> {
  const controller = new TextSheetController(options.initial ?? '')
  const Content = ({ close }: SheetContentProps<T>) => <TextSheet {...options} text={controller.text} close={close} />
  return VarnelSheet.show<T>(Content, { controller, locked: options.sending.isBusy, padding: '32px 20px 20px' })
}

type Props<T> = TextSheetOptions<T> & SheetContentProps<T> & Pick<TextSheetController, 'text'>

function TextSheet<T>({ sending, text, close, keyPrefix, lines, ...options }: Props<T>) {
  const { cancel } = useText(PersonalLibraryText)
  const written = text.value.trim()
  const fits = ContentTextLimits.fits(text.value, options.maxLength ?? Number.POSITIVE_INFINITY)
  const submit = async () => {
    const sent = await sending.run(written)
    if (sent?.end === 'done') close(sent.answer)
  }
  return (
    <div class={styles.sheet}>
      <VarnelSheetHeader title={options.title} compact />
      {options.body && <p class={styles.body}>{options.body}</p>}
      <VarnelInput
        text={text}
        hint={options.hint}
        maxLength={options.maxLength}
        minLines={lines}
        maxLines={lines}
        enabled={!sending.isBusy.value}
        data-key={`${keyPrefix}-input`}
      />
      <VarnelSheetFooter
        error={written === '' ? options.required : sending.words}
        isBusy={sending.isBusy.value}
        other={{ label: cancel, onPress: () => close() }}
        main={{
          label: options.submitLabel,
          onPress: written !== '' && fits ? () => void submit() : undefined,
          'data-key': `${keyPrefix}-submit`,
        }}
      />
    </div>
  )
}
