import { useEffect } from 'preact/hooks'
import { navigator } from '../navigation/navigator'
import { NavigatorView } from '../navigation/navigator-view'
import { VarnelErrorText } from '../text/groups/app/error-text'
import { VarnelRootText } from '../text/groups/app/root-text'
import { useText } from '../text/use-text'
import { VarnelErrorState } from '../ui/states/varnel-error-state'
import { VarnelToastHost } from '../ui/toast/toast-host'

/** Everything on screen: the stack of pages, and the toasts over it. */
export function AppView() {
  const text = useText(VarnelRootText)
  const errors = useText(VarnelErrorText)
  useEffect(() => {
    document.title = text.title
  }, [text.title])
  return (
    <>
      <NavigatorView
        navigator={navigator}
        failed={(retry) => (
          <VarnelErrorState message={errors.connectionFailed} actionLabel={text.environmentRetry} onAction={retry} />
        )}
      />
      <VarnelToastHost />
    </>
  )
}
