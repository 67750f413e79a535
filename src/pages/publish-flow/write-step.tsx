import { ChapterBodyField } from '../../common/authoring/chapter-body-field'
import { ChapterHeaderField } from '../../common/authoring/chapter-header-field'
import { SectionHeader } from '../../common/authoring/section-header'
import type { PageProps } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelInput } from '../../ui/input/varnel-input'
import { BookView } from './book-view'
import { longestChapterTitle } from './first-chapter'
import { workForms } from './publish-core'
import type { PublishFlowController } from './publish-flow-controller'
import styles from './publish-flow-page.module.css'

type Props = PageProps<PublishFlowController>

/** What kind of work it becomes, and its text: written here, or out of a book file. */
export function WriteStep({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const form = controller.core.form.value
  const names = { serial: text.formSerial, single: text.formSingle, book: text.formBook }
  const offered = workForms.filter((it) => it !== 'book' || controller.canImportBook.value)
  return (
    <>
      <section class={styles.section}>
        <SectionHeader title={text.formLabel} />
        <div class={styles.tags}>
          {offered.map((it) => (
            <VarnelTag
              key={it}
              label={names[it]}
              selected={it === form}
              onTap={() => controller.selectForm(it)}
              data-key={`publish-flow-form-${it}`}
            />
          ))}
        </div>
      </section>
      {form !== 'book' && <ChapterForm controller={controller} />}
      {form === 'book' && controller.canImportBook.value && <BookView book={controller.book} />}
      {form === 'book' && !controller.canImportBook.value && <p class={styles.note}>{text.bookImportUnavailable}</p>}
    </>
  )
}

function ChapterForm({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { chapter, core } = controller
  const savedAt = core.draft.isKept.value && core.savedAt.value
  const isUntitled = chapter.title.value.trim() === ''
  return (
    <>
      <section class={styles.section} data-missing={isUntitled}>
        <SectionHeader title={text.chapterTitleLabel} trailing={isUntitled ? text.chapterTitleRequired : undefined} />
        <VarnelInput
          text={chapter.title}
          hint={text.chapterTitleHint}
          maxLength={longestChapterTitle}
          showCounter={false}
          maxLines={3}
          textStyle="500 var(--serif-text2)"
          textInputAction="next"
          plain
          data-key="publish-flow-title-input"
        />
      </section>
      <div class={styles.card}>
        <ChapterHeaderField
          images={chapter.images}
          keyPrefix="publish-flow-cover"
          onPick={() => void chapter.pickHeader()}
          onRemove={chapter.removeHeader}
        />
        <ChapterBodyField
          text={chapter.body}
          images={chapter.images}
          hint={text.bodyHint}
          maxLength={controller.longestBody.value}
          minLines={10}
          maxLines={null}
          plain
          enabled
          keyPrefix="publish-flow"
          onPicture={(digest, picture) => void chapter.keepIllustration(digest, picture)}
        />
        <p class={styles.quiet}>{text.markdownHint}</p>
      </div>
      <div class={styles.status}>
        <VarnelButton
          label={text.importFile}
          variant="bordered"
          leadingIcon="plus"
          onPressed={() => void chapter.importFile()}
          data-key="publish-flow-import"
        />
        {chapter.images.hasHeader.value && (
          <span class={styles.quiet}>
            {chapter.isHeaderKept.value ? text.coverSavedWithDraft : text.coverLocalOnly}
          </span>
        )}
        {savedAt && <span class={styles.quiet}>{text.autoSaved({ time: VarnelFormat.clockTime(savedAt) })}</span>}
      </div>
    </>
  )
}
