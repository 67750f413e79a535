/** A short push that the hand feels, on devices that have one. */
export function pushBack(): void {
  // Before the first tap browsers refuse, and complain.
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(15)
}
