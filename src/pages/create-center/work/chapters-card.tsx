import type { AuthorChapter } from '../../../api/publishing/author-work'
import { RowCard } from '../../../common/authoring/row-card'
import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import styles from './chapters-card.module.css'
import type { CreatorWorkController } from './work-controller'

interface CardProps {
  readonly controller: CreatorWorkController
}

/** The first and the last chapters; those between them on request. */
export function ChaptersCard({ controller }: CardProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { core, chapters } = controller
  const all = core.chapters.value
  const hidden = chapters.hiddenCount.value
  if (all.length === 0) return <VarnelPageState drawing="quill" title={text.chaptersEmpty} compact />
  const isUnfolded = chapters.isUnfolded.value
  const row = (index: number) => <ChapterRow key={all[index]!.chapterId} controller={controller} index={index} />
  const indexes = [...all.keys()]
  if (hidden === 0) return <RowCard>{indexes.map(row)}</RowCard>
  const fold = (
    <VarnelPressable
      key="fold"
      class={isUnfolded ? `${styles.fold} ${styles.unfolded}` : styles.fold}
      onTap={chapters.toggle}
      aria-expanded={isUnfolded}
      data-key="creator-work-chapters-fold"
    >
      {isUnfolded ? text.chapterCollapse(hidden) : text.chapterExpand(hidden)}
      <VarnelIcon name="chevronRight" size={12} color="currentColor" />
    </VarnelPressable>
  )
  return (
    <RowCard>
      {isUnfolded
        ? [...indexes.map(row), fold]
        : [...indexes.slice(0, 2).map(row), fold, ...indexes.slice(-2).map(row)]}
    </RowCard>
  )
}

function ChapterRow({ controller, index }: CardProps & { readonly index: number }) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { statusLabel } = useText(VarnelCreateCenterPageText)
  const { core, chapters, revisions } = controller
  const chapter = core.chapters.value[index]
  if (!chapter) return null
  const isFree = !core.isBusy.value
  const { allowedActions, revisionId, wordCount, status } = chapter
  const standing = (chapter.waitsForPrevious ? text.publishWaitPrevious : statusLabel(status)) ?? ''
  const hasRevisions = revisionId !== null || allowedActions.length > 0
  const arrow = (by: 1 | -1) => {
    const isPossible = core.chapters.value[index + by] !== undefined
    return (
      <VarnelPressable
        class={by < 0 ? `${styles.arrow} ${styles.up}` : styles.arrow}
        aria-label={by < 0 ? text.chapterUp : text.chapterDown}
        onTap={isFree && isPossible ? () => void move(controller, index, by) : undefined}
        data-key={`creator-work-chapter-${by < 0 ? 'up' : 'down'}`}
      >
        {isPossible && <VarnelIcon name="chevronRight" size={16} color="currentColor" />}
      </VarnelPressable>
    )
  }
  return (
    <div class={styles.row} data-key={`creator-work-chapter-${chapter.chapterId}`}>
      <div class={styles.words}>
        <p class={styles.title} dir="auto">
          {headingOf(chapter)}
        </p>
        <p class={styles.facts}>{text.chapterMeta(standing, text.words(wordCount))}</p>
      </div>
      <div class={styles.actions}>
        {hasRevisions && (
          <VarnelButton
            label={text.revisions}
            variant="plain"
            size="small"
            onPressed={isFree ? () => void revisions.open(chapter) : undefined}
            data-key="creator-work-chapter-revisions"
          />
        )}
        {chapters.canReorder.value && core.chapters.value.length > 1 && (
          <>
            {arrow(-1)}
            {arrow(1)}
          </>
        )}
        {chapters.canRemove(chapter) && (
          <VarnelButton
            label={text.chapterDelete}
            variant="plainDanger"
            size="small"
            onPressed={isFree ? () => void remove(controller, chapter) : undefined}
            data-key="creator-work-chapter-delete"
          />
        )}
      </div>
    </div>
  )
}

/** A chapter without a title of its own may be called by its number. */
function headingOf({ chapterNo, title }: AuthorChapter): string {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const no = String(chapterNo)
  return text.chapterHeading(no, title === text.untitledHeading({ no }) ? '' : title)
}

async function move({ chapters }: CreatorWorkController, index: number, by: 1 | -1): Promise<void> {
  if (!(await chapters.move(index, by))) VarnelToast.show(textNow(VarnelCreatorWorkDetailPageText).reorderFailed)
}

async function remove({ chapters }: CreatorWorkController, chapter: AuthorChapter): Promise<void> {
  const text = textNow(VarnelCreatorWorkDetailPageText)
  const isSure = await VarnelSheet.confirm({
    title: text.chapterDeleteTitle({ title: headingOf(chapter) }),
    message: text.chapterDeleteMessage,
    confirmLabel: text.chapterDeleteConfirm,
    cancelLabel: text.cancel,
    danger: true,
  })
  if (!isSure) return
  VarnelToast.show((await chapters.remove(chapter)) ? text.chapterDeleted : text.chapterDeleteFailed)
}
