import type { FeedbackArgs } from '../../common/route-arguments/settings-routes'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFeedbackPageText } from '../../text/groups/profile/feedback-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTagChoice } from '../../ui/controls/varnel-tag-choice'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { FeedbackController, feedbackCategories, longestAddress, longestMessage } from './feedback-controller'
import styles from './feedback-page.module.css'

function FeedbackPage({ controller }: PageProps<FeedbackController>) {
  const text = useText(VarnelFeedbackPageText)
  const { category, body, email, sending } = controller
  const { error } = sending
  const isSending = sending.isBusy.value
  const choose = (value: typeof category.value) => {
    category.value = value
  }
  const submit = async () => {
    if (await controller.submit()) VarnelToast.show(text.submitted)
  }
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={20}>
      <VarnelTagChoice
        title={text.categoryLabel}
        options={feedbackCategories}
        labelOf={text.categoryOption}
        chosen={category.value}
        onChosen={isSending ? undefined : choose}
        keyPrefix="feedback-category-"
      />
      <VarnelInput
        text={body}
        label={text.bodyLabel}
        hint={text.bodyHint}
        maxLength={longestMessage}
        minLines={5}
        maxLines={10}
        enabled={!isSending}
        data-key="feedback-body"
      />
      <VarnelInput
        text={email}
        label={text.emailLabel}
        hint={text.emailHint}
        maxLength={longestAddress}
        keyboardType="email"
        enabled={!isSending}
        data-key="feedback-email"
      />
      {error.value && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(error.value)}
        </p>
      )}
      <VarnelButton
        size="large"
        label={isSending ? text.submitting : text.submit}
        loading={isSending}
        onPressed={controller.canSubmit.value ? () => void submit() : undefined}
        data-key="feedback-submit"
      />
      <VarnelSettingGroup>
        <VarnelSettingRow
          title={text.reportsTitle}
          subtitle={text.reportsSubtitle}
          onTap={() => void navigator.push('/safety')}
        />
      </VarnelSettingGroup>
    </VarnelPage>
  )
}

export default pageModule({
  page: FeedbackPage,
  controller: (args: FeedbackArgs | undefined) => new FeedbackController(args),
})
