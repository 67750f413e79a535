import { AuthorWork } from '../../api/publishing/author-work'
import { RowCard } from '../../common/authoring/row-card'
import { SectionHeader } from '../../common/authoring/section-header'
import { ListRefresh } from '../../common/lists/list-body'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelCreateCenterPageText } from '../../text/groups/create-center/create-center-text'
import { VarnelUpdateSerialPageText } from '../../text/groups/create-center/update-serial-text'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { AuthorWorkRow } from './author-work-row'
import { CreateCenterController } from './create-center-controller'
import styles from './create-center-page.module.css'
import { ActionCard, PathCard, Seal } from './entry-cards'

type Props = PageProps<CreateCenterController>

/** The create tab. */
function CreateCenterPage({ controller }: Props) {
  const text = useText(VarnelCreateCenterPageText)
  const drafts = controller.draftCount.value
  const { works } = controller
  const content = (
    <>
      <Entries controller={controller} />
      <Works controller={controller} />
    </>
  )
  return (
    <div class={styles.page}>
      <VarnelAppBar
        showBack={false}
        title={text.title}
        actions={
          <VarnelButton
            label={drafts > 0 ? text.draftsEntry(drafts) : text.statusLabel('draft')!}
            variant="plain"
            onPressed={() => void controller.openDraftBox()}
            data-key="create-center-open-drafts"
          />
        }
      />
      <div class={styles.body}>
        <ListRefresh list={works} text={text} />
        <div class={styles.column}>{works.isLoading.value ? <VarnelGhost>{content}</VarnelGhost> : content}</div>
      </div>
    </div>
  )
}

function Entries({ controller }: Props) {
  const text = useText(VarnelCreateCenterPageText)
  const { publishedCount } = useText(VarnelUpdateSerialPageText)
  const serials = controller.serialCount.value
  return (
    <div class={styles.entries}>
      {serials > 0 && (
        <ActionCard
          icon="flame"
          title={text.updateSerialTitle}
          subtitle={publishedCount(serials)}
          isMain
          onTap={() => void controller.openUpdateSerial()}
          data-key="create-center-update-serial"
        />
      )}
      <ActionCard
        icon="edit"
        title={text.publishTitle}
        subtitle={text.publishSubtitle}
        badge={text.publishBadge}
        isMain={serials === 0}
        onTap={() => void controller.openPublishFlow()}
        data-key="create-center-publish"
      />
      <ActionCard
        icon="noteEdit"
        title={text.essayTitle}
        subtitle={text.essaySubtitle}
        onTap={controller.openEssay}
        data-key="create-center-essay"
      />
      <PathCard
        leading={
          <span class={styles.emblem}>
            <VarnelIcon name="globe" size={20} color="currentColor" />
          </span>
        }
        title={text.globalTitle}
        subtitle={text.globalSubtitle}
        lockedLabel={text.comingSoon}
        onTap={() => VarnelToast.show(text.globalComingSoon)}
        data-key="create-center-global"
      />
      <PathCard
        leading={<Seal size={36} />}
        title={text.selectionTitle}
        subtitle={text.selectionSubtitle}
        onTap={controller.openSelection}
        data-key="create-center-selection"
      />
    </div>
  )
}

/** A work with words of a usual length. */
const sample = AuthorWork({
  work_id: '1',
  title: '渡口的灯',
  status: 'published',
  source_locale: 'zh-Hans',
  chapter_count: 12,
})

function Works({ controller: { works, openWork } }: Props) {
  const text = useText(VarnelCreateCenterPageText)
  const items = works.isLoading.value ? [sample, sample, sample] : works.items.value
  if (works.failure.value) {
    const retry = { label: text.retry, onPress: () => void works.load(), 'data-key': 'list-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} compact />
  }
  if (items.length === 0) return <VarnelPageState drawing="quill" title={text.worksEmpty} compact />
  return (
    <section class={styles.works}>
      <SectionHeader title={text.worksTitle} trailing={text.worksCount(items.length)} />
      <RowCard>
        {items.map((work, index) => (
          <AuthorWorkRow
            key={`${work.workId}.${index}`}
            work={work}
            onTap={() => void openWork(work.workId)}
            data-key={`create-center-work-${work.workId}`}
          />
        ))}
      </RowCard>
    </section>
  )
}

export default pageModule({ page: CreateCenterPage, controller: () => new CreateCenterController() })
