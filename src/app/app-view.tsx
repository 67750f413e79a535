import { useEffect } from 'preact/hooks'
import { navigator } from '../navigation/navigator'
import { NavigatorView } from '../navigation/navigator-view'
import { VarnelRootText } from '../text/groups/app/root-text'
import { useText } from '../text/use-text'
import { VarnelToastHost } from '../ui/toast/toast-host'
import { usePageStandIns } from './page-stand-ins'

/** Everything on screen: the stack of pages, and the toasts over it. */
export function AppView() {
  const { title } = useText(VarnelRootText)
  const standIns = usePageStandIns()
  const heading = navigator.heading.value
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
