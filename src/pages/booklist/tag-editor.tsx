import { useSignal } from '@preact/signals'
import type { ReaderFeedCollectionWork } from '../../api/collections/collection'
import type { CollectionLocalTag } from '../../api/collections/notices-and-tags'
import { openSheetForm, type SheetForm, SheetFormBody } from '../../common/sending/sheet-form'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelCommentItemText } from '../../text/groups/components/comment-item-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import type { BooklistTags, TagWish } from './booklist-tags'
import styles from './tag-editor.module.css'

type Works = readonly ReaderFeedCollectionWork[]

const longestName = 20

/** Lets the reader pick a tag to change, or make another one. */
export async function manageTags(tags: BooklistTags, works: Works): Promise<void> {
  const text = textNow(VarnelBooklistDetailPageText)
  const { items } = tags.all.peek()
  const isFull = tags.isFull.peek()
  const options = items.map(({ name, workIds, tagId }) => ({
    label: name,
    description: text.localTagCount({ count: workIds.length }),
    value: tagId,
  }))
  const picked =
    items.length === 0
      ? ''
      : await VarnelSheet.options({
          title: text.localTagManage,
          description: isFull ? text.localTagLimitReached : undefined,
          options: isFull ? options : [...options, { label: text.localTagCreate, value: '' }],
          selected: null,
        })
  if (picked === undefined) return
  const tag = items.find(({ tagId }) => tagId === picked) ?? null
  await openSheetForm(tags.writing(tag), ({ form }) => <TagEditor {...{ form, works, tag }} />)
}

interface TagEditorProps {
  readonly form: SheetForm<TagWish, true>
  readonly works: Works
  /** None to make a new one. */
  readonly tag: CollectionLocalTag | null
}

function TagEditor({ form, works, tag }: TagEditorProps) {
  const text = useText(VarnelBooklistDetailPageText)
  const { delete: deleteLabel } = useText(VarnelCommentItemText)
  const name = useSignal(tag?.name ?? '')
  const chosen = useSignal<ReadonlySet<string>>(new Set(tag?.workIds))
  const isBusy = form.sender.isBusy.value
  const trimmed = name.value.trim()
  const canSave = trimmed !== '' && [...trimmed].length <= longestName

  const toggle = (workId: string) => {
    if (isBusy) return
    const others = [...chosen.peek()].filter((id) => id !== workId)
    chosen.value = new Set(chosen.peek().has(workId) ? others : [...others, workId])
  }
  form.isChanged = () => name.peek() !== (tag?.name ?? '') || (changedWorks(tag, works, chosen.peek())?.length ?? 0) > 0

  return (
    <SheetFormBody
      form={form}
      title={tag ? text.localTagEditTitle : text.localTagCreate}
      sendLabel={text.noticeSave}
      onSend={
        canSave ? () => void form.send({ name: trimmed, workIds: changedWorks(tag, works, chosen.peek()) }) : undefined
      }
      otherAction={
        tag
          ? {
              label: deleteLabel,
              onPress: () => void form.send({ isGone: true }),
              'data-key': 'booklist-local-tag-delete',
            }
          : undefined
      }
      data-key="booklist-local-tag-save"
    >
      <VarnelInput
        text={name}
        hint={text.localTagNameHint}
        maxLength={longestName}
        textInputAction="done"
        enabled={!isBusy}
        onChanged={form.sender.forgetError}
        data-key="booklist-local-tag-name"
      />
      <p class={styles.count}>{text.localTagBooksHint({ count: chosen.value.size })}</p>
      <div class={styles.works}>
        {works.map(({ workId, title }) => (
          <VarnelTag
            key={workId}
            label={title}
            selected={chosen.value.has(workId)}
            onTap={() => toggle(workId)}
            data-key={`booklist-local-tag-book-${workId}`}
          />
        ))}
      </div>
    </SheetFormBody>
  )
}

/**
 * The works to send: those that were chosen, in the booklist's order. Works that have left the booklist keep their place
 * in the tag. Nothing when only the name changes.
 */
export function changedWorks(
  tag: Pick<CollectionLocalTag, 'workIds'> | null,
  works: readonly Pick<ReaderFeedCollectionWork, 'workId'>[],
  chosen: ReadonlySet<string>,
): readonly string[] | undefined {
  const listed = new Set(works.map(({ workId }) => workId))
  const chosenHere = [...listed].filter((id) => chosen.has(id))
  const former = tag?.workIds ?? []
  const formerHere = former.filter((id) => listed.has(id))
  const isSame = chosenHere.length === formerHere.length && formerHere.every((id) => chosen.has(id))
  if (tag && isSame) return undefined
  return [...chosenHere, ...former.filter((id) => !listed.has(id))]
}
