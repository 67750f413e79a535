import type { PageProps } from '../../../navigation/route'
import { VarnelAccountSecurityPageText } from '../../../text/groups/account/account-security-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import type { AccountSecurityController } from './account-security-controller'

interface TroubleProps extends PageProps<AccountSecurityController> {
  readonly title: string
}

/** Stands where a part of the page would that couldn't be loaded. */
export function Trouble({ controller, title }: TroubleProps) {
  const { retry } = useText(VarnelAccountSecurityPageText)
  return <VarnelPageState title={title} action={{ label: retry, onPress: () => void controller.refresh() }} compact />
}

interface RowActionProps {
  readonly label: string
  readonly onPressed?: () => void
  readonly 'data-key': string
}

/** At the end of a row that is no button itself. */
export const RowAction = (props: RowActionProps) => <VarnelButton {...props} variant="plainDanger" size="medium" />
