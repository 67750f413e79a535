import { appAddress } from './app-address'
import { Failure } from './failure'

/** A provider that could not be asked, or did not vouch for the reader. */
export class ProviderSignInFailure extends Failure {}

/** Where a provider's window ends: it hands on what its address carries, and closes. */
export const returnAddress = () => appAddress('sign-in-return.html')

const lookEvery = 300

/**
 * Shows a provider's page in a window of its own until it leads back to us. Returns what it brought back, or null when
 * the reader closed the window. `state` tells our answer from one that somebody else made up or another tab is waiting for.
 */
export function askInWindow(address: URL, state: string): Promise<URLSearchParams | null> {
  const opened = window.open(address, '_blank', 'popup,width=480,height=640')
  if (!opened) throw new ProviderSignInFailure('The browser opened no window')
  return new Promise((resolve) => {
    const channel = new BroadcastChannel('sign-in-return')
    let wasClosed = false
    const finish = (answer: URLSearchParams | null) => {
      clearInterval(watch)
      channel.close()
      resolve(answer)
    }
    // The window also closes after its answer, which may still be on its way at the first look. And a provider may hide
    // its window from us, which then looks closed while the reader is still there.
    const watch = setInterval(() => {
      if (wasClosed) finish(null)
      wasClosed = opened.closed && document.hasFocus()
    }, lookEvery)
    channel.onmessage = ({ data }) => {
      const answer = new URLSearchParams(String(data))
      if (answer.get('state') === state) finish(answer)
    }
  })
}

/**
 * Refuses a provider's word that was given for another request. The browser keeps the address that carried it in its
 * history, and whoever finds it there must not be signed in by it.
 */
export function checkNonce(idToken: string, nonce: string): void {
  if (claimsOf(idToken).nonce !== nonce) throw new ProviderSignInFailure('The token was made for another request')
}

function claimsOf(idToken: string): { readonly nonce?: unknown } {
  try {
    const [, claims = ''] = idToken.split('.')
    return JSON.parse(atob(claims.replaceAll('-', '+').replaceAll('_', '/'))) ?? {}
  } catch {
    // The parser's words would quote the token.
    throw new ProviderSignInFailure('The token cannot be read')
  }
}
