/*
 * Renders language chips, two legends and a picker for languages. The legends draw on one fixed
 * set of ratios, and the picker on options built when the module loads. What is picked goes into
 * state, is shown beside the buttons and becomes the selection the picker next opens with.
 */
import { useState } from 'preact/hooks'
import { LanguageOption } from '../../../api/languages/i18n-language-api'
import { LanguageCatalogPicker } from '../../../common/language-picker/language-catalog-picker'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelLanguageRatio } from '../../../ui/language/language-ratio'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelLanguageLegend } from '../../../ui/language/varnel-language-legend'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/**
 * Eleven tags in five languages: four en, three ja, two zh, one fr and one ko. Five is more than
 * either legend's maxItems.
 */
const ratios = VarnelLanguageRatio.fromLocales('en en en en ja ja ja zh zh fr ko'.split(' '))

/**
 * For ja, the readers ja, zh and en give 日本語, 日语 and Japanese. A malformed tag throws, and would
 * do so while the module loads.
 */
const nameIn = (reader: string, code: string) => new Intl.DisplayNames([reader], { type: 'language' }).of(code)
const options = 'zh-Hans zh-Hant en ja ko vi hi th id ms my km lo ru es pt fr de ar fa tr it nl pl sv uk'
  .split(' ')
  .map((code) =>
    LanguageOption({
      code,
      native_name: nameIn(code, code),
      zh_name: nameIn('zh', code),
      english_name: nameIn('en', code),
    }),
  )

export default function Languages() {
  const { short } = useSample()
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set(['ja']))
  const pick = async (multiple: boolean) => {
    const tags = await LanguageCatalogPicker.show({ title: short, options, initialSelection: chosen, multiple })
    // A falsy result leaves the choice as it was. An empty set is truthy and clears it.
    if (tags) setChosen(tags)
  }
  return (
    <Stack>
      <Row name="chips">
        {VarnelSupportedLanguage.all.map((language) => (
          <VarnelLanguageChip key={language} language={language} />
        ))}
      </Row>
      <VarnelLanguageLegend ratios={ratios} maxItems={3} direction="horizontal" swatch="dot" />
      <VarnelLanguageLegend ratios={ratios} maxItems={4} direction="vertical" swatch="square" />
      <Row name="picker">
        <VarnelButton label="1" variant="neutral" onPressed={() => pick(false)} data-key="one" />
        <VarnelButton label="1, 2, 3" variant="neutral" onPressed={() => pick(true)} data-key="several" />
        <span>{[...chosen].join(' ')}</span>
      </Row>
    </Stack>
  )
}
