import { Failure } from './failure'

export class LinkFailure extends Failure {}

/** Opens a page of the web outside the app. Addresses may come from servers and authors, so nothing else is opened. */
export async function openLink(address: string): Promise<void> {
  const url = URL.canParse(address) ? new URL(address) : null
  if (url?.protocol !== 'https:' && url?.protocol !== 'http:') throw new LinkFailure('Not an address of the web')
  const opened = window.open(url, '_blank')
  if (!opened) throw new LinkFailure('The browser opened no window')
  // With "noopener" the browser would not tell whether it opened one.
  opened.opener = null
}
