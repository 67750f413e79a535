import { useEffect, useRef } from 'preact/hooks'
import { VarnelFormat } from '../../../text/format'
import { VarnelReaderSettingsText } from '../../../text/groups/reader/settings-text'
import { useText } from '../../../text/use-text'
import { ReaderFontFamily, ReaderReadingOptions } from '../../look/reading-options'
import type { ReaderFontLibrary, ReaderFontState } from '../../session/fonts/font-library'
import { ReaderFont } from '../../session/fonts/reader-font'
import { ReaderSettingOptionRow } from '../controls/setting-controls'

interface ReaderFontOptionsProps {
  readonly options: ReaderReadingOptions
  readonly onChanged: (options: ReaderReadingOptions) => void
  /** Of the text that is being read; null for the interface's own. */
  readonly locale: string | null
  readonly library: ReaderFontLibrary
}

/** The two faces that are always there, and those that can be fetched for the language of the text. */
export function ReaderFontOptions(props: ReaderFontOptionsProps) {
  const { options, locale, library } = props
  const text = useText(VarnelReaderSettingsText)
  const active = library.active(options.downloadedFontKey, locale)
  /** A download takes its time. Whoever chose something else meanwhile has that. */
  const newestChoice = useRef(0)
  const newestProps = useRef(props)
  newestProps.current = props

  useEffect(() => {
    void library.refresh()
    return () => {
      newestChoice.current++
    }
  }, [library])

  const change = (changes: Partial<ReaderReadingOptions>) => {
    const { options, onChanged } = newestProps.current
    onChanged(ReaderReadingOptions.with(options, changes))
  }
  const choose = async (font: ReaderFont) => {
    const choice = ++newestChoice.current
    const isReady = await library.use(font)
    if (!isReady || choice !== newestChoice.current || !ReaderFont.serves(font, newestProps.current.locale)) return
    change({ downloadedFontKey: ReaderFont.keyOf(font) })
  }
  const families = {
    serif: { label: text.fontFamilySerif, hint: text.fontFamilySerifHint },
    sans: { label: text.fontFamilySans, hint: text.fontFamilySansHint },
  }
  const hintOf = ({ progress, hasFailed, isOnDevice }: ReaderFontState, { bytes }: ReaderFont) => {
    if (progress !== null) return text.fontDownloading({ percent: progress })
    if (hasFailed) return text.fontDownloadFailed
    return isOnDevice ? text.fontDownloaded : text.fontDownload({ size: VarnelFormat.decimal(bytes / 1e6) })
  }

  return (
    <div>
      {Object.values(ReaderFontFamily).map((fontFamily) => (
        <ReaderSettingOptionRow
          key={fontFamily}
          {...families[fontFamily]}
          isSelected={!active && options.fontFamily === fontFamily}
          onTap={() => {
            newestChoice.current++
            change({ fontFamily })
          }}
          data-key={`reader-settings-font-family-${fontFamily}`}
        />
      ))}
      {library.forLocale(locale, options.downloadedFontKey).map((font) => {
        const state = library.stateOf(font)
        return (
          <ReaderSettingOptionRow
            key={font.id}
            label={font.name}
            hint={hintOf(state, font)}
            isSelected={active !== null && ReaderFont.keyOf(active) === ReaderFont.keyOf(font)}
            onTap={state.progress === null ? () => void choose(font) : undefined}
            data-key={`reader-settings-font-${font.id}`}
          />
        )
      })}
    </div>
  )
}
