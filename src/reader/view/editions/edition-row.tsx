import { VarnelReaderLanguageText } from '../../../text/groups/reader/chrome-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import type { SheetContentProps } from '../../../ui/sheets/varnel-sheet'
import type { ReaderEditions } from '../../session/reader-editions'

/** What each part of the choice of texts is given. */
export interface EditionsProps extends SheetContentProps<void> {
  readonly editions: ReaderEditions
}

interface EditionRowProps {
  readonly title: string
  readonly language?: string
  readonly isCurrent: boolean
  readonly onTap?: () => void
  readonly 'data-key': string
}

/** A text to read, and whether it is the one that is read. */
export function EditionRow({ title, language = '', isCurrent, onTap, ...rest }: EditionRowProps) {
  const { current } = useText(VarnelReaderLanguageText)
  return (
    <VarnelSettingRow
      {...rest}
      title={title}
      subtitle={[language, isCurrent && current].filter(Boolean).join(' · ')}
      trailing={isCurrent ? <VarnelIcon name="check" size={20} color="var(--accent)" /> : <span />}
      enabled={onTap !== undefined}
      onTap={onTap}
    />
  )
}
