import type { ComponentChildren } from 'preact'
import { VarnelReaderAppearanceText } from '../../../text/groups/reader/settings-text'
import { useText } from '../../../text/use-text'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { readerThemeBackgrounds } from '../../look/reader-palette'
import { ReaderColorTheme, ReaderReadingOptions } from '../../look/reading-options'
import { ReaderSettingSwatch } from '../controls/setting-controls'
import { ReaderSettingSlider } from '../controls/setting-slider'
import styles from './appearance-panel.module.css'

interface ReaderAppearancePanelProps {
  readonly options: ReaderReadingOptions
  readonly onChanged: (options: ReaderReadingOptions) => void
  /** From 0 to 1; null where the device doesn't let us set it. */
  readonly brightness: number | null
  readonly onBrightness: (brightness: number) => void
}

/** How bright the reader's page is, and its colours. */
export function ReaderAppearancePanel({ options, onChanged, brightness, onBrightness }: ReaderAppearancePanelProps) {
  const text = useText(VarnelReaderAppearanceText)
  const { colorTheme, backgroundIndex } = options
  const change = (changes: Partial<ReaderReadingOptions>) => onChanged(ReaderReadingOptions.with(options, changes))
  const themeNames = {
    plain: text.colorThemePlain,
    paper: text.colorThemePaper,
    sage: text.colorThemeSage,
    night: text.colorThemeNight,
  }
  return (
    <div class={styles.appearance}>
      <div>
        <ReaderSettingSlider
          label={text.brightness}
          value={brightness ?? 0.5}
          min={0}
          max={1}
          onChanged={onBrightness}
          leading={<VarnelIcon name="sun" size={20} color="var(--reader-text-secondary)" />}
          isEnabled={brightness !== null}
          data-key="reader-appearance-brightness"
        />
        {brightness === null && <p class={styles.note}>{text.brightnessUnavailable}</p>}
      </div>
      <Swatches label={text.colorTheme}>
        {Object.values(ReaderColorTheme).map((theme) => (
          <ReaderSettingSwatch
            key={theme}
            color={readerThemeBackgrounds[theme][0]}
            label={themeNames[theme]}
            isSelected={theme === colorTheme}
            onTap={() => change({ colorTheme: theme })}
            data-key={`reader-appearance-color-${theme}`}
          >
            {theme === 'night' && <VarnelIcon name="moon" size={20} color="#fbf7f0" />}
          </ReaderSettingSwatch>
        ))}
      </Swatches>
      <Swatches label={text.background}>
        {readerThemeBackgrounds[colorTheme].map((color, index) => (
          <ReaderSettingSwatch
            key={color}
            color={color}
            label={text.backgroundOption({ order: index + 1 })}
            isSelected={index === backgroundIndex}
            onTap={() => change({ backgroundIndex: index })}
            data-key={`reader-appearance-background-${index}`}
          />
        ))}
      </Swatches>
    </div>
  )
}

const Swatches = ({ label, children }: { readonly label: string; readonly children: ComponentChildren }) => (
  <fieldset class={styles.group}>
    <legend class={styles.label}>{label}</legend>
    <div class={styles.swatches}>{children}</div>
  </fieldset>
)
