import { signal } from '@preact/signals'
import { render } from 'preact'
import { VarnelPolicyLinks } from '../../common/legal/varnel-policy-links'
import { LegalText } from '../../text/groups/account/legal-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelNarrowPage } from '../../ui/page/varnel-narrow-page'
import { VarnelToastHost } from '../../ui/toast/toast-host'

const isRetrying = signal(false)
/** A locked device is unlocked and asked again; what can't be read then either won't be read any more. */
const hasRetried = signal(false)

interface FailureProps {
  /** The browser may keep nothing of this site. */
  readonly isForbidden: boolean
  readonly onRetry: () => Promise<void>
  readonly onStartSignedOut: () => Promise<void>
}

/** Stands alone when the device's safe place for credentials cannot be opened: without it nobody can stay signed in. */
function CredentialStorageFailure({ isForbidden, onRetry, onStartSignedOut }: FailureProps) {
  const text = useText(LegalText)
  const retry = async (start: () => Promise<void>) => {
    isRetrying.value = true
    try {
      await start()
    } finally {
      isRetrying.value = false
      hasRetried.value = true
    }
  }
  return (
    <>
      <VarnelNarrowPage title={text.storageTitle}>
        <p>{isForbidden ? text.storageForbidden : text.storageFailed}</p>
        <VarnelButton
          label={text.retry}
          size="large"
          loading={isRetrying.value}
          onPressed={() => void retry(onRetry)}
        />
        {hasRetried.value && !isForbidden && (
          <VarnelButton
            label={text.startSignedOut}
            size="large"
            variant="bordered"
            onPressed={isRetrying.value ? undefined : () => void retry(onStartSignedOut)}
          />
        )}
        <VarnelPolicyLinks />
      </VarnelNarrowPage>
      <VarnelToastHost />
    </>
  )
}

export const showCredentialStorageFailure = (root: HTMLElement, props: FailureProps): void =>
  render(<CredentialStorageFailure {...props} />, root)
