import { useState } from 'preact/hooks'
import { VarnelReadingWeekPageText } from '../../../text/groups/profile/reading-week-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import styles from './reading-week-ticket.module.css'

export type Sticker = readonly [label: string, value: string]

const sideNames = ['week', 'lifetime'] as const

interface TicketProps {
  /** Six each. */
  readonly sides: Readonly<Record<(typeof sideNames)[number], readonly Sticker[]>>
}

/** A perforated ticket of numbers; the tabs on top turn it over. */
export function ReadingWeekTicket({ sides }: TicketProps) {
  const text = useText(VarnelReadingWeekPageText)
  const [shown, show] = useState<(typeof sideNames)[number]>('week')
  return (
    <section data-key="reading-week-ticket">
      <div class={styles.tabs}>
        {sideNames.map((name) => (
          <VarnelPressable
            key={name}
            class={styles.tab}
            pressedScale={1}
            onTap={() => show(name)}
            aria-pressed={name === shown}
            data-key={`reading-week-${name}`}
          >
            {text.ticketSide(name)}
          </VarnelPressable>
        ))}
      </div>
      <div class={styles.shadow}>
        <dl key={shown} class={styles.ticket}>
          {sides[shown].map(([label, value]) => (
            <div key={label} class={styles.sticker}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </div>
    </section>
  )
}
