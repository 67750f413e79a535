import { useSignal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import {
  type BirthDatePart,
  birthDateColumns,
  VarnelProfileEditPageText,
} from '../../../text/groups/account/profile-edit-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import styles from './profile-date-picker-sheet.module.css'

const firstYear = 1900
/** How old somebody is taken for who hasn't said it. */
const likelyAge = 18
const rowHeight = 44

type Day = Readonly<Record<BirthDatePart, number>>

const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)
const daysIn = ({ year, month }: Day) => new Date(year, month, 0).getDate()

/** Moved to the nearest day that can be chosen: there is no February 30. */
export function possibleDay(day: Day, now = new Date()): Day {
  const year = Math.min(Math.max(day.year, firstYear), now.getFullYear())
  return { ...day, year, day: Math.min(day.day, daysIn({ ...day, year })) }
}

const dayOf = (date: Date): Day => ({ year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() })

/** Lets the reader choose a day by turning three wheels, in the order in which their language writes a date. */
export const pickBirthDate = (birthDate: Date | null): Promise<Date | undefined> =>
  VarnelSheet.show<Date>(({ close }) => <PickerBody birthDate={birthDate} onPicked={close} />, {
    height: 380,
    padding: '32px 20px 20px',
  })

interface PickerBodyProps {
  readonly birthDate: Date | null
  readonly onPicked: (date: Date) => void
}

function PickerBody({ birthDate, onPicked }: PickerBodyProps) {
  const text = useText(VarnelProfileEditPageText)
  const thisYear = new Date().getFullYear()
  const chosen = useSignal(possibleDay(dayOf(birthDate ?? new Date(thisYear - likelyAge, 0, 1))))
  const { year, month, day } = chosen.value
  const values = {
    year: numbers(firstYear, thisYear),
    month: numbers(1, 12),
    day: numbers(1, daysIn(chosen.value)),
  }
  return (
    <>
      <VarnelSheetHeader title={text.picker('birthDateTitle')} compact />
      <div class={styles.wheels}>
        {birthDateColumns(text.dateOrder).map((part) => (
          <Wheel
            key={part}
            values={values[part]}
            chosen={chosen.value[part]}
            name={text.picker('birthDateTitle')}
            labelOf={(value) => text.pickerPart(part, { value })}
            onChosen={(value) => {
              chosen.value = possibleDay({ ...chosen.peek(), [part]: value })
            }}
            data-key={`profile-date-${part}`}
          />
        ))}
      </div>
      <VarnelButton
        label={text.picker('confirm')}
        size="large"
        onPressed={() => onPicked(new Date(year, month - 1, day))}
        data-key="profile-date-confirm"
      />
    </>
  )
}

interface WheelProps {
  readonly values: readonly number[]
  readonly chosen: number
  /** What is chosen with it, for screen readers. */
  readonly name: string
  readonly labelOf: (value: number) => string
  readonly onChosen: (value: number) => void
  readonly 'data-key': string
}

/** Turned by finger, mouse wheel or arrow keys; a tap brings a value to the middle. */
function Wheel({ values, chosen, name, labelOf, onChosen, ...rest }: WheelProps) {
  const wheel = useRef<HTMLDivElement>(null)
  const place = values.indexOf(chosen)
  useLayoutEffect(() => {
    const element = wheel.current!
    // While it still turns, the finger has the last word.
    if (Math.round(element.scrollTop / rowHeight) !== place) element.scrollTop = place * rowHeight
  }, [place])
  const turnTo = (value: number | undefined) => value !== undefined && onChosen(value)
  return (
    <div
      ref={wheel}
      class={styles.wheel}
      role="spinbutton"
      tabIndex={0}
      aria-label={name}
      aria-valuenow={chosen}
      aria-valuemin={values[0]}
      aria-valuemax={values.at(-1)}
      aria-valuetext={labelOf(chosen)}
      onScroll={() => {
        const value = values[Math.round(wheel.current!.scrollTop / rowHeight)]
        if (value !== chosen) turnTo(value)
      }}
      onKeyDown={(event) => {
        const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
        if (step === undefined) return
        event.preventDefault()
        turnTo(values[place + step])
      }}
      data-key={rest['data-key']}
    >
      {values.map((value) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: the wheel is the control, and has keys of its own
        // biome-ignore lint/a11y/useKeyWithClickEvents: the same
        <div key={value} class={styles.value} onClick={() => turnTo(value)}>
          {labelOf(value)}
        </div>
      ))}
    </div>
  )
}
