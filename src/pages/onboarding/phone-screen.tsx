/*
 * Shows one phone twice: as a canvas that animatePhone paints, and as a select and a button in
 * HTML. Pointers on the canvas move the wheel, while the select sets its row directly, so both
 * share the wheel's selection. Both also confirm through onConfirm; without it the select and
 * button are disabled and no new drag begins.
 */
import { useEffect, useRef } from 'preact/hooks'
import { drum, type OnboardingPhone, screenUnits } from './onboarding-phone'
import { animatePhone, sharpness } from './phone-animation'
import styles from './phone-screen.module.css'

interface PhoneScreenProps {
  readonly phone: OnboardingPhone
  /** Left out while nothing can be chosen. */
  readonly onConfirm?: () => void
}

/** The phone's screen, 720 units wide: painted for the eye, with a list and a button for keys and screen readers. */
export function PhoneScreen({ phone, onConfirm }: PhoneScreenProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  // animatePhone returns the function that ends its loop, and the effect uses it as cleanup.
  // Another phone therefore never leaves two loops painting on one canvas.
  useEffect(() => animatePhone(canvas.current!, phone), [phone])
  const { wheel, text, own } = phone
  const selected = wheel.selected.value
  const seconds = ({ timeStamp }: Event) => timeStamp / 1000

  const release = (event: PointerEvent) => {
    // The wheel is let go in any case; only when it answers true does the place under the pointer
    // count.
    if (!wheel.release(seconds(event))) return
    // The offsets are taken as screen units without conversion. A touch at y 1030 is 130 below the
    // drum's middle, which phone.hit turns into about 1.01 rows further on.
    const hit = phone.hit(event.offsetX, event.offsetY)
    if (hit === 'button') onConfirm?.()
    else if (hit !== null) wheel.turnTo(hit)
  }
  // The HTML button takes its place from the same getter as the painted one, so the two coincide.
  const { x, y, width, height } = phone.button
  return (
    <div class={styles.screen} data-on={phone.isOn.value} data-key="onboarding-phone">
      <canvas
        ref={canvas}
        class={styles.picture}
        width={screenUnits.width * sharpness}
        height={Math.round(screenUnits.height * sharpness)}
        onPointerDown={(event) => {
          if (!onConfirm) return
          // Captured, the pointer keeps reporting to the canvas when it leaves it, so a drag that
          // ends outside still reaches release.
          event.currentTarget.setPointerCapture(event.pointerId)
          wheel.grab(event.clientY, seconds(event))
        }}
        onPointerMove={(event) => wheel.drag(event.clientY, seconds(event))}
        onPointerUp={release}
        onPointerCancel={(event) => wheel.release(seconds(event))}
      />
      <div class={styles.list} style={{ top: `${drum.middle - 64}px` }}>
        <select
          size={3}
          disabled={!onConfirm}
          aria-label={own.prompt}
          value={selected}
          onInput={(event) => wheel.jumpTo(event.currentTarget.selectedIndex)}
          onKeyDown={(event) => event.key === 'Enter' && onConfirm?.()}
          data-key="onboarding-languages"
        >
          {text.langs.map(({ code, name }, row) => (
            <option key={code} value={row} lang={code}>
              {name}
            </option>
          ))}
        </select>
      </div>
      <button
        type="button"
        class={styles.button}
        style={{ inset: `${y}px auto auto ${x}px`, width: `${width}px`, height: `${height}px` }}
        disabled={!onConfirm}
        onClick={onConfirm}
        data-key="onboarding-confirm"
      >
        {phone.buttonLabel}
      </button>
    </div>
  )
}
