import { signal } from '@preact/signals'
import { render } from 'preact'
import { VarnelPolicyLinks } from '../../common/legal/varnel-policy-links'
import { LegalText } from '../../text/groups/account/legal-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelNarrowPage } from '../../ui/page/varnel-narrow-page'
import { VarnelToastHost } from '../../ui/toast/toast-host'

const isRetrying = signal(false)

interface FailureProps {
  /** The browser may keep nothing of this site. */
  readonly isForbidden: boolean
  readonly onRetry: () => Promise<void>
}

/** Stands alone when the device's safe place for credentials cannot be opened: without it nobody can stay signed in. */
function CredentialStorageFailure({ isForbidden, onRetry }: FailureProps) {
  const text = useText(LegalText)
  const retry = async () => {
    isRetrying.value = true
    try {
      await onRetry()
    } finally {
      isRetrying.value = false
    }
  }
  return (
    <>
      <VarnelNarrowPage title={text.storageTitle}>
        <p>{isForbidden ? text.storageForbidden : text.storageFailed}</p>
        <VarnelButton label={text.retry} size="large" loading={isRetrying.value} onPressed={() => void retry()} />
        <VarnelPolicyLinks />
      </VarnelNarrowPage>
      <VarnelToastHost />
    </>
  )
}

export const showCredentialStorageFailure = (root: HTMLElement, props: FailureProps): void =>
  render(<CredentialStorageFailure {...props} />, root)
