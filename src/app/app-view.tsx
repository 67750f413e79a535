import { useEffect } from 'preact/hooks'
import { navigator } from '../navigation/navigator'
import { NavigatorView } from '../navigation/navigator-view'
import { useText } from '../text/use-text'
import { VarnelErrorState } from '../ui/states/varnel-error-state'
import { VarnelToastHost } from '../ui/toast/toast-host'

/** Everything on screen: the stack of pages, and the toasts over it. */
export function AppView() {
  const text = useText(VarnelAppText)
  useEffect(() => {
    document.title = text.title
  }, [text.title])
  return (
    <>
      <NavigatorView
        navigator={navigator}
        failed={(retry) => (
          <VarnelErrorState message={text.requestFailed} actionLabel={text.environmentRetry} onAction={retry} />
        )}
      />
      <VarnelToastHost />
    </>
  )
}
