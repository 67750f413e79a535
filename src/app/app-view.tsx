/*
 * Draws the navigator and the toast host, and keeps two things outside them in step with the top
 * page: the document title and the end of the first picture.
 */
import { useEffect, useLayoutEffect } from 'preact/hooks'
import { navigator } from '../navigation/navigator'
import { NavigatorView } from '../navigation/navigator-view'
import { VarnelRootText } from '../text/groups/app/root-text'
import { useText } from '../text/use-text'
import { VarnelToastHost } from '../ui/toast/toast-host'
import { usePageStandIns } from './page-stand-ins'
import { endFirstPicture } from './splash/first-picture'

/** Everything on screen: the stack of pages, and the toasts over it. */
export function AppView() {
  const { title } = useText(VarnelRootText)
  const standIns = usePageStandIns()
  const heading = navigator.heading.value
  const page = navigator.topPage.value
  // A page counts once it has content or trouble to show, so a failed start ends the first picture
  // too. The splash page itself doesn't count.
  const hasPage = page !== null && page.name !== '/splash' && (page.content.value ?? page.trouble.value) !== null
  // A layout effect runs after the page is in the document but before the browser paints, so no
  // frame is drawn in between.
  useLayoutEffect(() => {
    if (hasPage) endFirstPicture()
  }, [hasPage])
  useEffect(() => {
    document.title = heading ? `${heading} · ${title}` : title
  }, [heading, title])
  return (
    <>
      <NavigatorView navigator={navigator} {...standIns} />
      <VarnelToastHost />
    </>
  )
}
