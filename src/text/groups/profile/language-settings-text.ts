import { choice } from '../../choice'
import { at, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelLanguageSettingsPageText extends texts('pages.profileLanguageSettings', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  saveFailed: plain,
  fieldTitle: at('fields.*.title', choice(['content', 'ui'])),
  fieldDescription: at('fields.*.description', choice(['content', 'ui'])),
  fieldEmpty: at('fields.*.empty', choice(['content', 'ui'])),
}) {}
