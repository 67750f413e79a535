import type { PersonalLibraryCapabilities } from '../../api/own-books/library-capabilities'
import { VarnelFormat } from '../../text/format'
import { VarnelFormatText } from '../../text/format-text'
import { useText } from '../../text/use-text'

/** Which files can be brought, in words: for the texts that name their endings and their greatest size. */
export const importLimits = ({ formats, maxFileBytes }: PersonalLibraryCapabilities) => ({
  formats: formats.map((format) => format.toUpperCase()).join(useText(VarnelFormatText).listSeparator),
  size: VarnelFormat.bytes(maxFileBytes),
})
