export interface TabHold {
  /** Takes it from the tab that has it. */
  takeOver(): Promise<void>
  release(): void
}

/**
 * Has something in this tab alone, such as a draft. `changed` says whether it does: no, when another tab was first or has
 * taken it over. Pages to which the browser gives no locks have everything.
 */
export function holdInTab(name: string, changed: (isHeld: boolean) => void): TabHold {
  const locks = globalThis.navigator?.locks
  let isReleased = false
  let release = () => {}

  const request = (options: LockOptions) =>
    new Promise<void>((resolve) => {
      const whileHeld = (lock: Lock | null) => {
        if (isReleased) return
        changed(lock !== null)
        resolve()
        if (!lock) return
        return new Promise<void>((end) => {
          release = end
        })
      }
      locks?.request(name, options, whileHeld).catch(() => {
        if (!isReleased) changed(false)
        resolve()
      })
    })

  if (locks) void request({ ifAvailable: true })
  return {
    takeOver: () => (locks ? request({ steal: true }) : Promise.resolve()),
    release() {
      isReleased = true
      release()
    },
  }
}
