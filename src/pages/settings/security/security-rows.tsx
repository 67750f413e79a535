import type { PageProps } from '../../../navigation/route'
import { backendMessageOr } from '../../../net/backend-api-error'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import type { AccountSecurityController } from './account-security-controller'

interface TroubleProps extends PageProps<AccountSecurityController> {
  readonly failure: unknown
  readonly fallback: string
}

/** Stands where a part of the page would that couldn't be loaded. */
export function Trouble({ controller, failure, fallback }: TroubleProps) {
  const { retry } = useText(VarnelAccountSecurityPageText)
  return (
    <VarnelPageState
      title={backendMessageOr(failure, fallback)}
      action={{ label: retry, onPress: () => void controller.refresh() }}
      compact
    />
  )
}

interface RowActionProps {
  readonly label: string
  readonly onPressed?: () => void
  readonly 'data-key': string
}

/** At the end of a row that is no button itself. */
export const RowAction = (props: RowActionProps) => <VarnelButton {...props} variant="plain" size="medium" />
