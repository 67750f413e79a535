import { batch, type ReadonlySignal, signal } from '@preact/signals'
import { reducedMotion } from '../../platform/motion-preference'

const fade = 250
const stay = 2000
const stayWithAction = 6000

interface ToastAction {
  readonly label: string
  readonly onTap: () => void
}

interface Toast {
  readonly text: string
  readonly action?: ToastAction
  /** Tells two toasts with the same words apart, so that the second is read out as well. */
  readonly id: number
}

const toast = signal<Toast | null>(null)
const isVisible = signal(false)
let count = 0
let timer: ReturnType<typeof setTimeout> | undefined

function after(delay: number, next: () => void) {
  clearTimeout(timer)
  timer = setTimeout(next, delay)
}

function hide() {
  isVisible.value = false
  after(fade, () => {
    toast.value = null
  })
}

/** One short line at the foot of the screen, over whatever shows, for two seconds; longer when it leads somewhere. */
export const VarnelToast = {
  /** There is one toast at a time: a new text takes the place of the old one and starts its time anew. */
  show(text: string, action?: ToastAction) {
    if (text === '') return
    const fadesIn = !isVisible.peek() && !reducedMotion.peek()
    batch(() => {
      toast.value = { text, action, id: ++count }
      isVisible.value = true
    })
    after((fadesIn ? fade : 0) + (action ? stayWithAction : stay), hide)
  },

  /** The reader goes where it leads. */
  follow() {
    const action = toast.peek()?.action
    hide()
    action?.onTap()
  },

  /** For the host that draws it. */
  get current(): ReadonlySignal<Toast | null> {
    return toast
  },

  get isVisible(): ReadonlySignal<boolean> {
    return isVisible
  },
}
