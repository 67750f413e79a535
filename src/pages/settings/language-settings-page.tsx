/*
 * Draws the language settings from the controller's signals: a spinner while loading, a failure
 * with a retry when something is missing, and otherwise one row for each language. The frame with
 * title and back button stays the same through all three, since only the inner content reads the
 * signals. Choosing itself happens in the rows, which get the controller and the name of their
 * field.
 */
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelLanguageSettingsPageText } from '../../text/groups/profile/language-settings-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { LanguageSettingRow } from './language-setting-row'
import { LanguageSettingsController } from './language-settings-controller'
import styles from './language-settings-page.module.css'

type Props = PageProps<LanguageSettingsController>

function LanguageSettingsPage({ controller }: Props) {
  const text = useText(VarnelLanguageSettingsPageText)
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={8}>
      <Content controller={controller} />
    </VarnelPage>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelLanguageSettingsPageText)
  if (controller.isLoading.value) {
    return (
      <div class={styles.middle}>
        <VarnelSpinner size={24} />
      </div>
    )
  }
  // Asked only after loading has ended; during an account's first load the profile is missing too,
  // and the failure would flash up.
  if (!controller.hasLoaded) {
    return (
      <div class={styles.middle}>
        <VarnelPageState
          drawing="moon"
          title={text.loadFailed}
          action={{ label: text.retry, onPress: controller.loadPage }}
        />
      </div>
    )
  }
  // The alert paragraph stays in place without an error, so that a screen reader notices when text
  // appears in it.
  return (
    <>
      <LanguageSettingRow controller={controller} field="content" />
      <LanguageSettingRow controller={controller} field="ui" />
      <p class={styles.error} role="alert">
        {controller.error.value && VarnelInlineError.value(controller.error.value)}
      </p>
    </>
  )
}

export default pageModule({ page: LanguageSettingsPage, controller: () => new LanguageSettingsController() })
