import type { ComponentChildren } from 'preact'
import { VarnelReaderSettingsText } from '../../../text/groups/reader/settings-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelSwitch } from '../../../ui/controls/varnel-switch'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import {
  type ReaderLineSpacing,
  type ReaderMarginScale,
  ReaderReadingOptions,
  readerLineSpacingFactors,
  readerMarginWidths,
} from '../../look/reading-options'
import type { ReaderSettingsSection } from '../../session/reader-panels'
import { ReaderSettingScaleSlider } from '../controls/scale-slider'
import { ReaderSettingChip, ReaderSettingOptionRow } from '../controls/setting-controls'
import { ReaderSettingSlider } from '../controls/setting-slider'
import styles from './settings-panel.module.css'

export interface ReaderSettingsPanelProps {
  readonly options: ReaderReadingOptions
  readonly onChanged: (options: ReaderReadingOptions) => void
  readonly section: ReaderSettingsSection
  readonly onSection: (section: ReaderSettingsSection) => void
  /** The list of faces. */
  readonly fonts: ComponentChildren
  /** The texts that the book can be read in, where they are chosen here. */
  readonly editions?: ReaderEditionSettings
}

export interface ReaderEditionSettings {
  readonly title: string
  readonly choices: ComponentChildren
}

type Change = (changes: Partial<ReaderReadingOptions>) => void

/** How the text is set. The panel has a page for each matter. */
export function ReaderSettingsPanel(props: ReaderSettingsPanelProps) {
  const { options, onChanged, section, onSection, fonts, editions } = props
  const text = useText(VarnelReaderSettingsText)
  const change: Change = (changes) => onChanged(ReaderReadingOptions.with(options, changes))
  if (section === 'root') {
    return <Root options={options} change={change} onSection={onSection} editions={editions} />
  }
  return (
    <div class={styles.detail}>
      <VarnelPressable class={styles.header} onTap={() => onSection('root')} aria-label={text.back} pressedScale={1}>
        <VarnelIcon name="back" size={20} color="var(--reader-text-secondary)" />
        <span class={styles.title}>{section === 'edition' ? editions?.title : text[section]}</span>
      </VarnelPressable>
      {section === 'edition' && editions?.choices}
      {section === 'fontFamily' && (
        <>
          <Layout options={options} change={change} />
          {fonts}
        </>
      )}
      {section !== 'edition' && section !== 'fontFamily' && (
        <Choices section={section} options={options} change={change} />
      )}
    </div>
  )
}

interface PageProps {
  readonly options: ReaderReadingOptions
  readonly change: Change
}

type RootProps = PageProps & Pick<ReaderSettingsPanelProps, 'onSection' | 'editions'>

function Root({ options, change, onSection, editions }: RootProps) {
  const text = useText(VarnelReaderSettingsText)
  return (
    <div class={styles.root}>
      <ReaderSettingSlider
        label={text.fontSize}
        value={options.fontSize}
        min={14}
        max={26}
        step={1}
        valueLabel={`${Math.round(options.fontSize)}`}
        leading={<span class={styles.small}>A</span>}
        trailing={<span class={styles.large}>A</span>}
        onChanged={(fontSize) => change({ fontSize })}
        data-key="reader-settings-font-size"
      />
      <div class={styles.faces}>
        <ReaderSettingChip
          label={[text.fontFamily, text.lineSpacing, text.margin].join(' · ')}
          onTap={() => onSection('fontFamily')}
          data-key="reader-settings-font-family"
        />
        {editions && (
          <ReaderSettingChip
            label={editions.title}
            onTap={() => onSection('edition')}
            data-key="reader-settings-edition"
          />
        )}
      </div>
      <div class={styles.chips}>
        <ReaderSettingChip
          label={text.firstLineIndent}
          onTap={() => onSection('firstLineIndent')}
          data-key="reader-settings-indent"
        />
        <ReaderSettingChip
          label={text.pageTurn}
          onTap={() => onSection('pageTurn')}
          data-key="reader-settings-page-turn"
        />
        <ReaderSettingChip
          label={text.explainMarks}
          onTap={() => onSection('explainMarks')}
          data-key="reader-settings-explain-marks"
        />
      </div>
    </div>
  )
}

const margins = Object.keys(readerMarginWidths) as ReaderMarginScale[]
const spacings = Object.keys(readerLineSpacingFactors) as ReaderLineSpacing[]

function Layout({ options, change }: PageProps) {
  const text = useText(VarnelReaderSettingsText)
  return (
    <div class={styles.layout}>
      <ReaderSettingScaleSlider
        label={text.margin}
        position={margins.indexOf(options.margin)}
        count={margins.length}
        lowLabel={text.marginSmall}
        highLabel={text.marginLarge}
        onChanged={(position) => change({ margin: margins[position] })}
        data-key="reader-settings-margin"
      />
      <ReaderSettingScaleSlider
        label={text.lineSpacing}
        position={spacings.indexOf(options.lineSpacing)}
        count={spacings.length}
        lowLabel={text.lineSpacingTight}
        highLabel={text.lineSpacingLoose}
        onChanged={(position) => change({ lineSpacing: spacings[position] })}
        data-key="reader-settings-line-spacing"
      />
    </div>
  )
}

interface ChoicesProps extends PageProps {
  readonly section: 'firstLineIndent' | 'pageTurn' | 'explainMarks'
}

function Choices({ section, options, change }: ChoicesProps) {
  const text = useText(VarnelReaderSettingsText)
  const choices = {
    firstLineIndent: [
      { key: 'indent-true', label: text.indentOn, hint: text.indentOnHint, sets: { firstLineIndent: true } },
      { key: 'indent-false', label: text.indentOff, hint: text.indentOffHint, sets: { firstLineIndent: false } },
    ],
    pageTurn: [
      { key: 'page-turn-slide', label: text.pageTurnSlide, hint: text.pageTurnSlideHint, sets: { pageTurn: 'slide' } },
      {
        key: 'page-turn-scroll',
        label: text.pageTurnScroll,
        hint: text.pageTurnScrollHint,
        sets: { pageTurn: 'scroll' },
      },
    ],
    explainMarks: [
      {
        key: 'explain-marks-true',
        label: text.explainMarksOn,
        hint: text.explainMarksOnHint,
        sets: { showExplainMarks: true },
      },
      {
        key: 'explain-marks-false',
        label: text.explainMarksOff,
        hint: text.explainMarksOffHint,
        sets: { showExplainMarks: false },
      },
    ],
  } as const
  return (
    <div>
      {section === 'pageTurn' && options.pageTurn !== 'scroll' && (
        <div class={styles.pin}>
          <span aria-hidden="true">{text.pinChapterPage}</span>
          <VarnelSwitch
            value={options.pinChapterPage}
            semanticLabel={text.pinChapterPage}
            onChanged={(pinChapterPage) => change({ pinChapterPage })}
          />
        </div>
      )}
      {choices[section].map(({ key, sets, ...words }) => (
        <ReaderSettingOptionRow
          key={key}
          {...words}
          isSelected={ReaderReadingOptions.equals(options, { ...options, ...sets })}
          onTap={() => change(sets)}
          data-key={`reader-settings-${key}`}
        />
      ))}
    </div>
  )
}
