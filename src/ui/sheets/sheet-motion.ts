import { reducedMotion } from '../../platform/motion-preference'

const arriving = 'cubic-bezier(0.05, 0.7, 0.1, 1)'
const exitTime = 200

/** A sheet's slide is its `transform`. How far a finger has pulled it lies apart from that, in `translate`. */
export interface SheetMotion {
  readonly panel: HTMLElement
  readonly barrier: HTMLElement
}

const time = (duration: number) => (reducedMotion.peek() ? 0 : duration)

export async function slideIn({ panel, barrier }: SheetMotion, enterTime: number): Promise<void> {
  const duration = time(enterTime)
  barrier.animate({ opacity: [0, 1] }, duration)
  await panel.animate({ transform: ['translateY(100%)', 'none'] }, { duration, easing: arriving }).finished
}

/** Starts from where the sheet is, which may still be on its way in, and as fast as a finger has thrown it. */
export async function slideOut({ panel, barrier }: SheetMotion, speed = 0): Promise<void> {
  const thrownTime = speed > 0 ? (1000 * panel.offsetHeight) / speed : Infinity
  const duration = Math.min(exitTime, thrownTime)
  const slope = duration / thrownTime
  const departing = `cubic-bezier(0.3, ${0.3 * slope}, 0.8, ${Math.max(0.15, 0.8 * slope)})`
  const timing: KeyframeAnimationOptions = { duration: time(duration), fill: 'forwards' }
  barrier.animate({ opacity: [getComputedStyle(barrier).opacity, 0] }, timing)
  const slide = { transform: [getComputedStyle(panel).transform, 'translateY(100%)'] }
  await panel.animate(slide, { ...timing, easing: departing }).finished
}
