import { Failure } from '../../../platform/failure'
import { openLink } from '../../../platform/open-link'
import { VarnelReaderTypographyText } from '../../../text/groups/reader/typography-text'
import { textNow } from '../../../text/use-text'
import { VarnelToast } from '../../../ui/toast/varnel-toast'

/** Follows a link out of the book; one that leads nowhere says so. */
export async function openReaderExternalUrl(url: string | null): Promise<void> {
  try {
    await openLink(url?.trim() ?? '')
  } catch (error) {
    if (!(error instanceof Failure)) throw error
    VarnelToast.show(textNow(VarnelReaderTypographyText).externalMediaUnavailable)
  }
}
