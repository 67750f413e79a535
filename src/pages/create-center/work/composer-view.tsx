import { ChapterBodyField } from '../../../common/authoring/chapter-body-field'
import { ChapterHeaderField } from '../../../common/authoring/chapter-header-field'
import { DraftNote } from '../../../common/authoring/draft-note'
import { InlineError } from '../../../common/authoring/inline-error'
import { VarnelSendingText } from '../../../text/groups/app/sending-text'
import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import type { ChapterComposer } from './chapter-composer'
import styles from './composer-view.module.css'
import { tellSent, type WorkCore } from './work-core'
import { longestTitle } from './work-facts'

interface ComposerProps {
  readonly core: WorkCore
  readonly composer: ChapterComposer
  /** The chapters are with the server. */
  readonly onSent: () => void
}

/** Where the next chapters of a work are written. */
export function ComposerView({ core, composer, onSent }: ComposerProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { checking } = useText(VarnelSendingText)
  const canWrite = composer.canWrite.value
  const { images } = composer
  return (
    <div class={styles.composer}>
      <DraftNote draft={composer.draft} onTaken={composer.takeOver} />
      <ChapterChoice composer={composer} />
      <div class={styles.form}>
        <VarnelInput
          text={composer.title}
          hint={text.addChapterTitleHint}
          maxLength={longestTitle}
          maxLines={3}
          textStyle="500 var(--serif-text2)"
          plain
          showCounter={false}
          enabled={canWrite}
          data-key="creator-work-chapter-title-input"
        />
        <ChapterHeaderField
          images={images}
          keyPrefix="creator-work-chapter-header"
          onPick={canWrite ? () => void composer.pickHeader() : undefined}
          onRemove={canWrite ? composer.removeHeader : undefined}
        />
        <ChapterBodyField
          text={composer.body}
          images={images}
          hint={text.addChapterBodyHint}
          maxLength={composer.longestBody.value}
          minLines={8}
          maxLines={null}
          plain
          enabled={canWrite}
          keyPrefix="creator-work-chapter"
          onPicture={(digest, picture) => void composer.keepIllustration(digest, picture)}
        />
        {composer.isChecking.value ? (
          <p class={styles.note} role="status">
            {checking}
          </p>
        ) : (
          <InlineError error={composer.error.value} data-key="creator-work-chapter-error" />
        )}
      </div>
      <SendButton core={core} composer={composer} onSent={onSent} />
    </div>
  )
}

/** Which chapter is written now, and another one. */
function ChapterChoice({ composer }: Pick<ComposerProps, 'composer'>) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const isFree = !composer.isSending.value && !composer.images.isUploading.value
  const nameOf = (index: number, title: string) => text.chapterHeading(String(composer.numberOf(index)), title.trim())
  const choose = async () => {
    const index = await VarnelSheet.options({
      title: text.chaptersTitle,
      options: composer.chapters.peek().map(({ title }, value) => ({ label: nameOf(value, title), value })),
      selected: composer.active.peek(),
    })
    if (index !== undefined) composer.choose(index)
  }
  return (
    <div class={styles.choice}>
      <VarnelPressable
        class={styles.chosen}
        onTap={isFree ? () => void choose() : undefined}
        data-key="serial-select-chapter"
      >
        <span class={styles.chosenName}>{nameOf(composer.active.value, composer.title.value)}</span>
        <VarnelIcon name="chevronRight" size={16} color="currentColor" />
      </VarnelPressable>
      <VarnelButton
        label={text.addChapterTitle}
        variant="bordered"
        size="small"
        leadingIcon="plus"
        onPressed={isFree && composer.canWrite.value ? composer.add : undefined}
        data-key="serial-add-chapter"
      />
    </div>
  )
}

function SendButton({ core, composer, onSent }: ComposerProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const work = core.work.value
  const isComplete = work?.isPublished && work.serializationStatus === 'completed'
  if (!composer.canAppend.value && core.canEdit.value && isComplete) {
    return (
      <VarnelButton
        label={text.resumeAction}
        size="large"
        loading={composer.isSending.value}
        onPressed={() => void resume({ core, composer })}
        data-key="creator-work-chapter-resume"
      />
    )
  }
  return (
    <VarnelButton
      label={text.serialSave}
      size="large"
      loading={composer.isSending.value}
      onPressed={
        composer.canSend.value || composer.isSending.value ? () => void send({ core, composer, onSent }) : undefined
      }
      data-key="creator-work-chapter-submit"
    />
  )
}

async function send({ core, composer, onSent }: ComposerProps): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const { updateSerialTitle } = textNow(VarnelCreateCenterPageText)
  const count = text.chapters(composer.outgoing.peek().length)
  const isSure = await VarnelSheet.confirm({
    title: updateSerialTitle,
    message: text.headerMeta({ status: core.work.peek()?.title ?? '', title: count }),
    confirmLabel: text.serialSave,
    cancelLabel: text.cancel,
  })
  if (!isSure || composer.isClosed || !(await composer.send()) || composer.isClosed) return
  onSent()
  VarnelToast.show(text.headerMeta({ status: count, title: text.serialSaved }))
}

async function resume({ core, composer }: Omit<ComposerProps, 'onSent'>): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const isSure = await VarnelSheet.confirm({
    title: text.resumeConfirmTitle({ title: core.work.peek()?.title ?? '' }),
    message: text.resumeConfirmMessage,
    confirmLabel: text.resumeAction,
    cancelLabel: text.cancel,
  })
  if (isSure) tellSent(await composer.resume(), text.resumeDone, text.serializationFailed)
}
