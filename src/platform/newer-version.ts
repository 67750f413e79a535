import { appAddress } from './app-address'

/** Starts the page anew when the server has a newer version of it: the files that this one still lacks are gone then. */
export async function reloadWhenOutdated(): Promise<void> {
  const ownScript = document.querySelector('script[type=module][src]')?.getAttribute('src')
  const served = await fetch(appAddress(), { cache: 'no-store' }).catch(() => null)
  if (ownScript && served?.ok && !(await served.text()).includes(ownScript)) location.reload()
}
