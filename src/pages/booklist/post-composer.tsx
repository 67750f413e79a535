import type { Signal } from '@preact/signals'
import type { CommentReviewState } from '../../api/comments/comment'
import { tellHeldBack } from '../../common/comments/comment-edit-sheet'
import { type FormSender, openSheetForm, type SheetForm, SheetFormBody } from '../../common/sending/sheet-form'
import { typedText } from '../../common/sending/typed-text'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { useText } from '../../text/use-text'
import { VarnelInput } from '../../ui/input/varnel-input'
import type { BooklistDiscussion } from './booklist-discussion'
import { longestPost } from './booklist-discussion'

const longestTitle = 60
/** A line break parts the title from it. */
const longestBody = longestPost - longestTitle - 1

interface Post {
  readonly title: string
  readonly body: string
}

/** Begins a thread, under a title or without one. What was typed waits for the reader. */
export async function composePost(discussion: BooklistDiscussion): Promise<void> {
  const { collectionId } = discussion.core
  const draft = { title: typedText(`post.title.${collectionId}`), body: typedText(`post.${collectionId}`) }
  const sender: FormSender<Post, CommentReviewState> = {
    isBusy: discussion.isSending,
    get words() {
      return discussion.notice.value?.text ?? null
    },
    forgetError: discussion.forgetNotice,
    async run({ title, body }) {
      const answer = await discussion.post(title, body)
      return answer && { end: 'done', answer }
    },
  }
  discussion.forgetNotice()
  const state = await openSheetForm(sender, ({ form }) => <PostComposer form={form} {...draft} />)
  if (!state) return
  draft.title.value = ''
  draft.body.value = ''
  tellHeldBack(state)
}

interface PostComposerProps {
  readonly form: SheetForm<Post, CommentReviewState>
  readonly title: Signal<string>
  readonly body: Signal<string>
}

function PostComposer({ form, title, body }: PostComposerProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const enabled = !form.sender.isBusy.value
  const [sentTitle, sentBody] = [title.value.replace(/\s+/g, ' ').trim(), body.value.trim()]
  const canSend = sentBody !== '' && [...sentTitle].length <= longestTitle && [...sentBody].length <= longestBody
  return (
    <SheetFormBody
      form={form}
      title={text.composeTitle}
      sendLabel={text.send}
      onSend={canSend ? () => void form.send({ title: sentTitle, body: sentBody }) : undefined}
      data-key="booklist-compose-send"
    >
      <VarnelInput
        text={title}
        hint={text.composeTitleHint}
        maxLength={longestTitle}
        textInputAction="next"
        enabled={enabled}
        onChanged={form.sender.forgetError}
        data-key="booklist-compose-title"
      />
      <VarnelInput
        text={body}
        hint={text.composeBodyHint}
        maxLength={longestBody}
        height={220}
        enabled={enabled}
        onChanged={form.sender.forgetError}
        data-key="booklist-compose-body"
      />
    </SheetFormBody>
  )
}
