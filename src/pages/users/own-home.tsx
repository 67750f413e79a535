import { AuthorWork } from '../../api/publishing/author-work'
import { ReaderHighlight } from '../../api/reader/highlight'
import { EssayListCard, sampleEssay } from '../../common/essays/essay-list'
import { ListBody } from '../../common/lists/list-body'
import { openHighlight } from '../../common/marks/open-mark'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { navigator } from '../../navigation/navigator'
import { VarnelFormat } from '../../text/format'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { MyWorksRow } from '../../ui/profile/my-works-row'
import { NotesHighlightsRow } from '../../ui/profile/notes-highlights-row'
import type { VarnelShelfBook } from '../../ui/shelf/varnel-shelf-book-tile'
import { VarnelWoodShelfGrid } from '../../ui/shelf/varnel-wood-shelf-grid'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { BooklistCards } from './booklist-cards'
import { HomeFrame } from './home-frame'
import type { HomeTab } from './home-tabs'
import styles from './own-home.module.css'
import type { OwnHomeController } from './own-home-controller'

interface Props {
  readonly controller: OwnHomeController
}

export function OwnHome({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  const profile = controller.profile.value
  const isChecked = profile?.pendingChangeRequest?.status === 'pending_review'
  return (
    <HomeFrame
      title={text.selfTitle}
      resident={profile}
      failure={controller.failure.value}
      onRetry={controller.load}
      onRefresh={controller.refresh}
      notice={isChecked ? text.pendingNotice : null}
      action={
        <VarnelButton
          label={text.editProfile}
          variant="bordered"
          onPressed={() => void controller.editProfile()}
          data-key="user-home-edit-profile"
        />
      }
      stats={controller.stats.value}
      tabs={controller.tabs}
      section={(tab) => <Section controller={controller} tab={tab} />}
    >
      <Shelf controller={controller} />
    </HomeFrame>
  )
}

function Shelf({ controller }: Props) {
  const text = useText(VarnelUserHomePageText)
  const books = controller.shelfPreview.value
  const { hasLoaded, failure } = controller.shelf
  const shelf = (shown: readonly VarnelShelfBook[]) => (
    <VarnelWoodShelfGrid
      keyPrefix="user-home-shelf-"
      books={shown}
      onTap={(workId, book) => void BookDetailPresenter.openPage(workId, book)}
    />
  )
  const latest = controller.latestRead.value
  return (
    <section class={styles.shelf}>
      <div class={styles.head}>
        <h2 class={styles.title}>{text.shelfTitle}</h2>
        <VarnelButton
          label={text.shelfViewAll}
          variant="plain"
          size="small"
          trailingIcon="chevronRight"
          onPressed={controller.openShelf}
          data-key="user-home-shelf-all"
        />
      </div>
      {latest?.updatedAt && (
        <p class={styles.latest}>
          {text.shelfLatest({ time: VarnelFormat.relativeTime(latest.updatedAt), title: latest.title })}
        </p>
      )}
      {books.length > 0 ? (
        shelf(books.map(({ workId: id, title, coverUrl }) => ({ id, title, coverUrl, semanticLabel: title })))
      ) : hasLoaded.value ? (
        !failure.value && <p class={styles.latest}>{text.shelfEmpty}</p>
      ) : (
        <VarnelGhost>{shelf(sampleBooks)}</VarnelGhost>
      )}
    </section>
  )
}

const sampleBooks = ['1', '2', '3'].map((id) => ({ id, title: 'xxxxxx', coverUrl: null, semanticLabel: '' }))
const sampleNote = ReaderHighlight({ selected_text: 'xxxx xxxxxxx xxxxxx xxxx', work_title: 'xxxxxxx' })
const sampleWork = AuthorWork({ title: 'xxxxxxxx', creator_summary: 'xxxxx xxxxxx xxxx xxxxxxx', status: 'published' })

function Section({ controller, tab }: Props & { readonly tab: HomeTab }) {
  const text = useText(VarnelUserHomePageText)
  const essays = useText(VarnelEssaysPageText)
  const shared = { text: { ...text, loadMoreFailed: essays.loadMoreFailed }, gap: 12, compact: true }
  switch (tab) {
    case 'works':
      return (
        <ListBody
          {...shared}
          list={controller.works}
          sample={sampleWork}
          empty={{ drawing: 'letter', title: text.selfWorksEmpty }}
          row={(work) => (
            <MyWorksRow
              key={work.workId}
              work={work}
              status={work.standing}
              onTap={() => void BookDetailPresenter.openPage(work.workId, work)}
            />
          )}
        />
      )
    case 'essays':
      return (
        <ListBody
          {...shared}
          list={controller.essays}
          sample={sampleEssay}
          empty={{ drawing: 'letter', title: text.selfEssaysEmpty }}
          row={(essay) => <EssayListCard key={essay.essayId} essay={essay} showsAuthor={false} />}
        />
      )
    case 'booklists':
      return <BooklistCards list={controller.booklists} emptyText={text.selfBooklistsEmpty} />
    default:
      return (
        <div class={styles.notes}>
          <ListBody
            {...shared}
            list={controller.notes}
            sample={sampleNote}
            empty={{ drawing: 'letter', title: text.notesEmpty }}
            row={(note) => (
              <NotesHighlightsRow key={note.highlightId} highlight={note} onTap={() => openHighlight(note)} />
            )}
          />
          {controller.notes.items.value.length > 0 && (
            <VarnelButton
              label={text.viewAllNotes}
              variant="plain"
              size="small"
              onPressed={() => void navigator.push('/profile/notes-highlights')}
            />
          )}
        </div>
      )
  }
}
