import { InlineError } from '../../../common/authoring/inline-error'
import { SectionHeader } from '../../../common/authoring/section-header'
import type { CreatorWorkArgs } from '../../../common/route-arguments/create-center-routes'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelFormat } from '../../../text/format'
import { VarnelFormatText } from '../../../text/format-text'
import { VarnelCreateCenterPageText } from '../../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { VarnelCreatorWorkStatsPageText } from '../../../text/groups/create-center/creator-work-stats-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { type SheetContentProps, VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { ActionCard } from '../entry-cards'
import { BookAppendView } from './book-append-view'
import { ChapterComposer } from './chapter-composer'
import { ChaptersCard } from './chapters-card'
import { ClassificationSection } from './classification-section'
import { ComposerView } from './composer-view'
import { ConflictNote, InfoCard } from './info-card'
import { RevisionPanel } from './revision-panel'
import { SerialController, SerialPage } from './serial-page'
import { StandingCard } from './standing-card'
import { Waiting } from './waiting'
import { CreatorWorkController } from './work-controller'
import type { WorkCore } from './work-core'
import styles from './work-page.module.css'

type Props = PageProps<CreatorWorkController>

/** Everything an author can do with one of their works. */
function WorkPage({ controller }: Props) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { core, facts } = controller
  const save = async () => {
    if (await controller.facts.save()) VarnelToast.show(text.saved)
  }
  const saveButton = core.canEdit.value && (
    <VarnelButton
      label={text.save}
      variant="plain"
      loading={facts.isSaving.value}
      onPressed={facts.canSave.value ? () => void save() : undefined}
      data-key="creator-work-save"
    />
  )
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24} actions={saveButton}>
      {core.detail.value ? <Sections controller={controller} /> : <Waiting core={core} load={controller.load} />}
    </VarnelPage>
  )
}

function Sections({ controller }: Props) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { upcoming } = useText(VarnelCreateCenterPageText)
  const { core, books, standing, revisions } = controller
  const hasStanding = core.canEdit.value || standing.canDelete.value || standing.canArchive.value
  return (
    <>
      <Head controller={controller} />
      <Entries controller={controller} />
      <section class={styles.section}>
        <SectionHeader title={text.infoTitle} />
        <ConflictNote controller={controller} />
        <InfoCard controller={controller} />
        <InlineError error={controller.facts.error.value} data-key="creator-work-save-error" />
        <Stats controller={controller} />
      </section>
      <section class={styles.section}>
        <SectionHeader title={text.chaptersTitle} />
        <BookAppendView books={books} />
        <ChaptersCard controller={controller} />
        <p class={styles.quiet}>{text.batchHint}</p>
      </section>
      <RevisionPanel revisions={revisions} />
      <ClassificationSection controller={controller} />
      {hasStanding && (
        <section class={styles.section}>
          <SectionHeader title={text.statusTitle} />
          <StandingCard controller={controller} />
        </section>
      )}
      <p class={`${styles.card} ${styles.quiet}`}>{upcoming}</p>
    </>
  )
}

/** Where the work stands, and why it wasn't approved. */
function Head({ controller: { core, standing } }: Props) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const status = useStanding(core)
  const work = core.work.value!
  return (
    <div class={styles.section}>
      <p class={styles.head} data-key="creator-work-head">
        {status ? text.headerMeta({ status, title: work.title }) : work.title}
      </p>
      {work.isRejected && (
        <div class={`${styles.card} ${styles.rejection}`} data-key="creator-work-rejection">
          <p class={styles.warning}>{text.revisionRejected}</p>
          <p>{work.decisionReason || text.rejectedGeneric}</p>
        </div>
      )}
      {standing.canRepublish.value && (
        <div class={styles.republish}>
          <VarnelButton
            label={work.isRejected ? text.resubmit : text.republish}
            loading={standing.isBusy.value}
            onPressed={() => void standing.republish()}
            data-key="creator-work-republish"
          />
          {standing.words && (
            <p class={styles.warning} role="alert">
              {standing.words}
            </p>
          )}
        </div>
      )}
    </div>
  )
}

function useStanding({ work }: WorkCore): string {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { statusLabel } = useText(VarnelCreateCenterPageText)
  const { listSeparator } = useText(VarnelFormatText)
  const { isRejected, publicationStatus, reviewStatus, serializationStatus, status } = work.value!
  const stands = statusLabel(status) ?? ''
  if (isRejected) return text.revisionRejected
  if (publicationStatus === 'review_hold') return text.reviewHold
  if (publicationStatus !== 'archived') return text.serializationLabel(serializationStatus) ?? stands
  const reviews = { pending: text.reviewHold, approved: text.revisionApproved, rejected: text.revisionRejected }
  const review = reviews[reviewStatus as keyof typeof reviews]
  return [stands, review].filter(Boolean).join(listSeparator)
}

function Stats({ controller }: Props) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { title } = useText(VarnelCreatorWorkStatsPageText)
  const { work, chapters } = controller.core
  const words = chapters.value.reduce((sum, { wordCount }) => sum + wordCount, 0)
  const updatedAt = work.value?.updatedAt
  return (
    <div class={styles.stats}>
      <p class={styles.quiet}>
        {text.workMeta(
          text.chapters(chapters.value.length),
          text.words(words),
          updatedAt ? VarnelFormat.relativeTime(updatedAt) : '',
        )}
      </p>
      <VarnelButton
        label={title}
        variant="bordered"
        size="small"
        onPressed={controller.openStats}
        data-key="creator-work-stats"
      />
    </div>
  )
}

function Entries({ controller }: Props) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  return (
    <div class={styles.entries}>
      {controller.canWrite.value && (
        <ActionCard
          icon="edit"
          title={text.addChapterTitle}
          subtitle={text.addChapterSubtitle}
          isMain
          onTap={() => void openComposer(controller.core)}
          data-key="creator-work-add-chapter"
        />
      )}
      <ActionCard
        icon="eye"
        title={text.viewWorkTitle}
        subtitle={text.viewWorkSubtitle}
        onTap={controller.openForReaders}
        data-key="creator-work-view"
      />
    </div>
  )
}

function openComposer(core: WorkCore): Promise<void> {
  const composer = new ChapterComposer(core)
  const Sheet = ({ close }: SheetContentProps<void>) => (
    <>
      <VarnelSheetHeader title={useText(VarnelCreateCenterPageText).updateSerialTitle} compact />
      <ComposerView core={core} composer={composer} onSent={close} />
    </>
  )
  return VarnelSheet.show(Sheet, {
    controller: composer,
    locked: composer.isSending,
    height: 'calc(100dvh - var(--safe-top) - 56px)',
    padding: '28px 20px 20px',
  })
}

const Page = ({ controller }: PageProps<CreatorWorkController | SerialController>) =>
  controller instanceof SerialController ? <SerialPage controller={controller} /> : <WorkPage controller={controller} />

export default pageModule({
  page: Page,
  controller: ({ workId, isForChapters }: CreatorWorkArgs) =>
    isForChapters ? new SerialController(workId) : new CreatorWorkController(workId),
})
