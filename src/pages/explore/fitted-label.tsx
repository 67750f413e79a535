import { useLayoutEffect, useRef } from 'preact/hooks'
import { useWidth } from '../../ui/layout/use-width'
import styles from './fitted-label.module.css'

/** In parts of the size. Smaller letters would no longer be those that the reader asked for. */
const smallest = 0.6

interface FittedLabelProps {
  readonly label: string
  /** Of the letters, in pixels. */
  readonly size: number
  readonly isOneLine?: boolean
}

/** Smaller letters where the longest word or the last line would not fit; what is still too long breaks. */
export function FittedLabel({ label, size, isOneLine = false }: FittedLabelProps) {
  const element = useRef<HTMLSpanElement>(null)
  const width = useWidth(element)
  useLayoutEffect(() => {
    if (width > 0) makeFit(element.current!)
  }, [label, width])
  return (
    <span ref={element} class={styles.label} style={{ '--size': size }} data-one-line={isOneLine || undefined}>
      {label}
    </span>
  )
}

const unfitted = new Set<HTMLElement>()

function makeFit(label: HTMLElement) {
  if (unfitted.size === 0) queueMicrotask(fitAll)
  unfitted.add(label)
}

const fitOf = (label: HTMLElement) => Number(label.style.getPropertyValue('--fit'))
const setFit = (label: HTMLElement, share: number) =>
  label.style.setProperty('--fit', String(Math.max(smallest, share)))

/** Short words may each fit and still need a third line. Tall letters reach out of the second one by less. */
const isCut = (label: HTMLElement) => label.scrollHeight > 1.45 * label.clientHeight && fitOf(label) > smallest

/** All in one go, still before the frame is drawn: so the browser lays the page out once for them, not once for each. */
function fitAll() {
  const labels = [...unfitted]
  unfitted.clear()
  for (const label of labels) {
    label.dataset.measured = ''
    setFit(label, 1)
  }
  const shares = labels.map(({ clientWidth, scrollWidth }) => clientWidth / scrollWidth)
  for (const [place, label] of labels.entries()) {
    const share = shares[place]!
    setFit(label, share < 1 ? share * 0.97 : 1)
    delete label.dataset.measured
  }
  for (let cut = labels.filter(isCut); cut.length > 0; cut = cut.filter(isCut)) {
    for (const label of cut) setFit(label, fitOf(label) * 0.92)
  }
}
