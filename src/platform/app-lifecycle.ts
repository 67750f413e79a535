interface LifecycleListener {
  /** Nobody sees the app any more. */
  readonly paused?: () => void
  readonly resumed?: () => void
}

/** Tells when the reader leaves the app and comes back. Returns a function that stops listening. */
export function listenToLifecycle({ paused, resumed }: LifecycleListener): () => void {
  const onChange = () => (document.hidden ? paused?.() : resumed?.())
  document.addEventListener('visibilitychange', onChange)
  return () => document.removeEventListener('visibilitychange', onChange)
}
