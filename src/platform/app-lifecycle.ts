interface LifecycleListener {
  /** Nobody sees the app any more. */
  readonly paused?: () => void
  readonly resumed?: () => void
}

/**
 * Has the browser ask before it closes or reloads the page, as long as something would be lost. Returns a function that ends
 * this.
 */
export function askBeforeUnload(hasChanges: () => boolean): () => void {
  const onUnload = (event: Event) => hasChanges() && event.preventDefault()
  addEventListener('beforeunload', onUnload)
  return () => removeEventListener('beforeunload', onUnload)
}

/** Tells when the reader leaves the app and comes back. Returns a function that stops listening. */
export function listenToLifecycle({ paused, resumed }: LifecycleListener): () => void {
  const onChange = () => (document.hidden ? paused?.() : resumed?.())
  document.addEventListener('visibilitychange', onChange)
  return () => document.removeEventListener('visibilitychange', onChange)
}
