import { signal } from '@preact/signals'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSwitch } from '../../../ui/controls/varnel-switch'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { type Sample, useSample } from '../sample'
import { Row } from '../specimen'

const openers: Record<string, (sample: Sample) => Promise<unknown>> = {
  confirm: ({ title, sentence, label, short }) =>
    VarnelSheet.confirm({ title, message: sentence, confirmLabel: label, cancelLabel: short }),
  danger: ({ title, sentence, short }) =>
    VarnelSheet.confirm({
      title: title + sentence,
      message: sentence.repeat(4),
      confirmLabel: sentence,
      cancelLabel: short,
      danger: true,
      scrollActions: true,
    }),
  options: ({ title, words, sentence }) =>
    VarnelSheet.options({
      title,
      description: sentence,
      options: words.map((label, value) => ({ label, value, description: value === 1 ? sentence : null })),
      selected: 2,
    }),
  'long list': ({ title, words }) =>
    VarnelSheet.options({
      title,
      options: [...words, ...words, ...words].map((label, value) => ({ label: `${label} ${value}`, value })),
      selected: 11,
    }),
  writing: () => VarnelSheet.show(Writing),
  'locked, stacked': () => VarnelSheet.show(Locked, { height: 400, locked }),
  route: () => VarnelSheet.showAsRoute(Lines, { height: 'calc(100dvh - 56px)', padding: '0', bottomSafeArea: false }),
}

const note = signal('')
const locked = signal(false)

function Writing({ close }: SheetContentProps<string>) {
  const { title, sentence, label } = useSample()
  return (
    <>
      <VarnelSheetHeader title={title} trailing="1/3" />
      <div style={{ flex: 1, padding: '16px 0' }}>
        <VarnelInput text={note} hint={sentence} maxLength={140} height={110} />
      </div>
      <VarnelButton label={label} size="large" onPressed={() => close(note.value)} />
    </>
  )
}

function Locked() {
  const { title, label } = useSample()
  return (
    <>
      <VarnelSheetHeader title={title} compact />
      <p style={{ padding: '16px 0' }}>
        <VarnelSwitch
          value={locked.value}
          semanticLabel={label}
          onChanged={(value) => {
            locked.value = value
          }}
        />
      </p>
      <VarnelButton label={label} onPressed={() => void VarnelSheet.show(Writing)} />
    </>
  )
}

function Lines() {
  const { sentence } = useSample()
  return (
    <div style={{ overflowY: 'auto', padding: '32px 20px' }}>
      {Array.from({ length: 40 }, (_, line) => (
        <p key={line} style={{ padding: '8px 0' }}>
          {line + 1}. {sentence}
        </p>
      ))}
    </div>
  )
}

export default function Sheets() {
  const sample = useSample()
  return (
    <Row name="">
      {Object.entries(openers).map(([name, open]) => (
        <VarnelButton
          key={name}
          label={name}
          variant="neutral"
          data-key={name}
          onPressed={() => void open(sample).then((result) => VarnelToast.show(`${result}`))}
        />
      ))}
    </Row>
  )
}
