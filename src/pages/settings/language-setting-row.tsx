import { type LanguageOption, languageName } from '../../api/languages/i18n-language-api'
import { VarnelLanguageSettingsPageText } from '../../text/groups/profile/language-settings-text'
import { useText } from '../../text/use-text'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import type { LanguageSettingField, LanguageSettingsController } from './language-settings-controller'

interface Props {
  readonly controller: LanguageSettingsController
  readonly field: LanguageSettingField
}

/** One of the reader's languages; a tap offers the others. */
export function LanguageSettingRow({ controller, field }: Props) {
  const text = useText(VarnelLanguageSettingsPageText)
  const options = controller.optionsOf(field)
  const current = controller.currentOption(field)
  const title = text.fieldTitle(field)
  const description = text.fieldDescription(field)

  const pick = async () => {
    const picked = await VarnelSheet.options({
      title,
      description,
      options: options.map(toChoice),
      selected: current?.code ?? null,
    })
    if (picked) await controller.select(field, picked)
  }

  return (
    <VarnelSettingRow
      title={title}
      subtitle={options.length > 0 ? description : text.fieldEmpty(field)}
      subtitleMaxLines={null}
      value={current ? languageName(current) : controller.codeOf(field)}
      enabled={options.length > 0 && !controller.isSaving.value}
      onTap={options.length > 1 ? pick : undefined}
      minHeight={72}
      data-key={`language-${field}`}
    />
  )
}

function toChoice(option: LanguageOption) {
  const label = languageName(option)
  return { value: option.code, label, description: option.nativeName === label ? null : option.nativeName }
}
