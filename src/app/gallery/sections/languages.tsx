import { VarnelLanguageRatio } from '../../../ui/language/language-ratio'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelLanguageLegend } from '../../../ui/language/varnel-language-legend'
import { Row, Stack } from '../specimen'

const ratios = VarnelLanguageRatio.fromLocales('en en en en ja ja ja zh zh fr ko'.split(' '))

export default function Languages() {
  return (
    <Stack>
      <Row name="chips">
        {VarnelSupportedLanguage.all.map((language) => (
          <VarnelLanguageChip key={language} language={language} />
        ))}
      </Row>
      <VarnelLanguageLegend ratios={ratios} maxItems={3} direction="horizontal" swatch="dot" />
      <VarnelLanguageLegend ratios={ratios} maxItems={4} direction="vertical" swatch="square" />
    </Stack>
  )
}
