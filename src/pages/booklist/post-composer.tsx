import { useSignal } from '@preact/signals'
import { tellHeldBack } from '../../common/comments/comment-edit-sheet'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import type { BooklistDiscussion } from './booklist-discussion'
import { longestPost } from './booklist-discussion'
import { openSheetForm, type SheetForm, SheetFormBody } from './sheet-form'

const longestTitle = 60
/** A line break parts the title from it. */
const longestBody = longestPost - longestTitle - 1

/** Begins a thread, under a title or without one. */
export const composePost = (discussion: BooklistDiscussion): Promise<boolean> =>
  openSheetForm(({ form }) => <PostComposer form={form} discussion={discussion} />)

interface PostComposerProps {
  readonly form: SheetForm
  readonly discussion: BooklistDiscussion
}

function PostComposer({ form, discussion }: PostComposerProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const title = useSignal('')
  const body = useSignal('')
  const enabled = !form.isBusy.value
  const [sentTitle, sentBody] = [title.value.replace(/\s+/g, ' ').trim(), body.value.trim()]
  const canSend = sentBody !== '' && [...sentTitle].length <= longestTitle && [...sentBody].length <= longestBody
  const send = async () => {
    const state = await discussion.post(sentTitle, sentBody)
    // Nothing is wrong when the reader would rather not join.
    if (!state) return discussion.notice.peek()?.text ?? ''
    tellHeldBack(state)
  }
  return (
    <SheetFormBody
      form={form}
      title={text.composeTitle}
      sendLabel={text.send}
      onSend={canSend ? () => void form.send(send, text.sendFailed) : undefined}
      data-key="booklist-compose-send"
    >
      <VarnelInput
        text={title}
        hint={text.composeTitleHint}
        maxLength={longestTitle}
        textInputAction="next"
        enabled={enabled}
        onChanged={form.forgetError}
        data-key="booklist-compose-title"
      />
      <VarnelInput
        text={body}
        hint={text.composeBodyHint}
        maxLength={longestBody}
        height={220}
        enabled={enabled}
        onChanged={form.forgetError}
        data-key="booklist-compose-body"
      />
    </SheetFormBody>
  )
}
