import { useLayoutEffect, useRef } from 'preact/hooks'
import type { AuthorRevision } from '../../../api/publishing/author-revision-api'
import { ChapterBodyField } from '../../../common/authoring/chapter-body-field'
import { ChapterHeaderField } from '../../../common/authoring/chapter-header-field'
import { InlineError } from '../../../common/authoring/inline-error'
import { pickPicture } from '../../../common/authoring/pick-picture'
import { SectionHeader } from '../../../common/authoring/section-header'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSpinner } from '../../../ui/states/varnel-spinner'
import { longestTitle } from './work-facts'
import styles from './work-page.module.css'
import type { WorkRevisions } from './work-revisions'

interface PanelProps {
  readonly revisions: WorkRevisions
}

function useStanding() {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const standings = {
    draft: text.revisionDraft,
    pending: text.revisionSubmitted,
    approved: text.revisionApproved,
    rejected: text.revisionRejected,
    published: text.revisionPublished,
    withdrawn: text.revisionWithdrawn,
    superseded: text.revisionSuperseded,
    unknown: text.revisionUnknown,
  }
  return ({ waitsForPrevious, status }: AuthorRevision) =>
    waitsForPrevious ? text.publishWaitPrevious : standings[status]
}

/** The wordings of one chapter, and the newest under its author's hands. */
export function RevisionPanel({ revisions }: PanelProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const standingOf = useStanding()
  const place = useRef<HTMLElement>(null)
  const chapter = revisions.chapter.value
  const isBusy = revisions.isBusy.value
  const selected = revisions.selected.value
  useLayoutEffect(() => place.current?.scrollIntoView({ block: 'nearest' }), [chapter?.chapterId])
  if (!chapter) return null
  const titled = (title: string) => text.chapterHeading(String(chapter.chapterNo), title)
  return (
    <section ref={place} class={styles.section} data-key="creator-work-revisions" aria-busy={isBusy}>
      <SectionHeader title={`${text.revisions} · ${titled(chapter.title)}`} />
      <div class={`${styles.card} ${styles.panel}`}>
        <div class={styles.buttonRow}>
          {revisions.revisions.value.map((revision) => (
            <VarnelTag
              key={revision.revisionId}
              label={`${revision.title || titled('')} · ${standingOf(revision)}`}
              selected={revision.revisionId === selected?.revisionId}
              onTap={() => void revisions.select(revision)}
              data-key={`revision-${revision.status}`}
            />
          ))}
          {isBusy && <VarnelSpinner size={20} />}
        </div>
        {!isBusy && revisions.revisions.value.length === 0 && <p class={styles.quiet}>{text.revisionEmpty}</p>}
        <div class={styles.buttonRow}>
          {revisions.canCreate.value && (
            <VarnelButton
              label={text.revisionCreate}
              size="small"
              onPressed={isBusy ? undefined : () => void revisions.create()}
              data-key="revision-create"
            />
          )}
          <VarnelButton
            label={text.revisionReload}
            variant="bordered"
            size="small"
            onPressed={isBusy ? undefined : () => void revisions.reload()}
            data-key="revision-reload"
          />
        </div>
        {selected && <RevisionForm revisions={revisions} selected={selected} />}
        <InlineError error={revisions.error.value} data-key="creator-work-revision-error" />
        {selected && <RevisionActions revisions={revisions} />}
      </div>
    </section>
  )
}

function RevisionForm({ revisions, selected }: PanelProps & { readonly selected: AuthorRevision }) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const { images } = revisions
  const canEdit = revisions.canEdit.value && !revisions.isBusy.value
  const pick = async () => {
    const picture = await pickPicture()
    if (picture && revisions.selected.peek()?.revisionId === selected.revisionId) images.chooseHeader(picture)
  }
  return (
    <>
      <VarnelInput
        text={revisions.title}
        hint={text.revisionTitle}
        maxLength={longestTitle}
        textStyle="400 var(--serif-text3)"
        enabled={canEdit}
        data-key="revision-title-input"
      />
      <ChapterHeaderField
        images={images}
        keyPrefix="creator-work-revision-header"
        onPick={canEdit ? () => void pick() : undefined}
        onRemove={canEdit ? () => images.removeHeader() : undefined}
      />
      <ChapterBodyField
        text={revisions.body}
        images={images}
        hint={text.revisionBody}
        maxLength={selected.maxBodyLength}
        maxHan={selected.maxHanLength ?? undefined}
        minLines={6}
        maxLines={16}
        enabled={canEdit}
        keyPrefix="creator-work-revision"
      />
    </>
  )
}

function RevisionActions({ revisions }: PanelProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const isFree = !revisions.isBusy.value && !revisions.images.isUploading.value
  const when = (can: boolean, act: () => Promise<void>) => (isFree && can ? () => void act() : undefined)
  return (
    <div class={styles.buttonRow}>
      {revisions.canEdit.value && (
        <VarnelButton
          label={text.revisionSave}
          variant="bordered"
          onPressed={when(revisions.isChanged.value, revisions.save)}
          data-key="revision-save"
        />
      )}
      {revisions.canSubmit.value && (
        <VarnelButton label={text.revisionSubmit} onPressed={when(true, revisions.submit)} data-key="revision-submit" />
      )}
      {revisions.canWithdraw.value && (
        <VarnelButton
          label={text.revisionWithdraw}
          variant="danger"
          onPressed={when(true, revisions.withdraw)}
          data-key="revision-withdraw"
        />
      )}
    </div>
  )
}
