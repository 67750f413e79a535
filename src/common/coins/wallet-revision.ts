import { signal } from '@preact/signals'

/** Rises when coins came in or went out, for every page that shows a balance. */
export const walletRevision = signal(0)

export const noteWalletChange = (): void => void walletRevision.value++
