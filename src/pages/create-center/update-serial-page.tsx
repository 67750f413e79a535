import { AuthorWork } from '../../api/publishing/author-work'
import { RowCard } from '../../common/authoring/row-card'
import { SectionHeader } from '../../common/authoring/section-header'
import { ListRefresh } from '../../common/lists/list-body'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelFormatText } from '../../text/format-text'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelCreatorWorkDetailPageText } from '../../text/groups/create-center/creator-work-detail-text'
import { VarnelUpdateSerialPageText } from '../../text/groups/create-center/update-serial-text'
import { useText } from '../../text/use-text'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { AuthorWorkRow } from './author-work-row'
import { ActionCard } from './entry-cards'
import { UpdateSerialController } from './update-serial-controller'

type Props = PageProps<UpdateSerialController>

function UpdateSerialPage({ controller }: Props) {
  const text = useText(VarnelUpdateSerialPageText)
  const works = <Works controller={controller} />
  return (
    <VarnelPage title={text.title} backLabel={text.back}>
      <ListRefresh list={controller.works} text={text} />
      {controller.works.isLoading.value ? <VarnelGhost>{works}</VarnelGhost> : works}
    </VarnelPage>
  )
}

const sample = AuthorWork({ work_id: '1', title: '渡口的灯', status: 'published', chapter_count: 12 })

function Works({ controller }: Props) {
  const { works, openWork, openPublishFlow } = controller
  const text = useText(VarnelUpdateSerialPageText)
  const entry = useText(VarnelCreateCenterPageText)
  const { serializationLabel } = useText(VarnelCreatorWorkDetailPageText)
  if (works.failure.value) {
    const retry = { label: text.retry, onPress: () => void works.load(), 'data-key': 'list-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
  }
  const items = works.isLoading.value ? [sample, sample] : works.items.value
  if (items.length === 0) {
    return (
      <ActionCard
        icon="edit"
        title={entry.publishTitle}
        subtitle={entry.publishSubtitle}
        isMain
        onTap={() => void openPublishFlow()}
        data-key="update-serial-publish"
      />
    )
  }
  return (
    <>
      <SectionHeader title={serializationLabel('serializing')!} trailing={text.publishedCount(items.length)} />
      <RowCard>
        {items.map((work, index) => (
          <SerialRow
            key={`${work.workId}.${index}`}
            work={work}
            drafts={controller.draftCountOf(work.workId)}
            onTap={() => void openWork(work.workId)}
          />
        ))}
      </RowCard>
    </>
  )
}

interface SerialRowProps {
  readonly work: AuthorWork
  readonly drafts: number
  readonly onTap: () => void
}

function SerialRow({ work, drafts, onTap }: SerialRowProps) {
  const text = useText(VarnelUpdateSerialPageText)
  const { listSeparator } = useText(VarnelFormatText)
  const { headerMeta, revisionDraft, chapters } = useText(VarnelCreatorWorkDetailPageText)
  const length = text.chapters(work.chapterCount)
  const time = work.updatedAt ? VarnelFormat.relativeTime(work.updatedAt) : ''
  const waiting = headerMeta({ status: chapters(drafts), title: revisionDraft })
  const facts =
    drafts === 0
      ? text.workMeta(length, time)
      : [text.metaWithoutTime({ chapters: length }), waiting, time].filter(Boolean).join(listSeparator)
  return <AuthorWorkRow work={work} facts={facts} onTap={onTap} data-key={`update-serial-work-${work.workId}`} />
}

export default pageModule({ page: UpdateSerialPage, controller: () => new UpdateSerialController() })
