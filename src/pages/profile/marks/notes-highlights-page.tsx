import { ReaderBookmark } from '../../../api/reader/bookmark'
import { ReaderHighlight } from '../../../api/reader/highlight'
import { ListBody } from '../../../common/lists/list-body'
import { openBookmark, openHighlight } from '../../../common/marks/open-mark'
import { type PageProps, pageModule } from '../../../navigation/route'
import { PersonalLibraryText } from '../../../text/groups/own-books/personal-library-text'
import { VarnelNotesHighlightsPageText } from '../../../text/groups/profile/notes-highlights-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelListCard } from '../../../ui/layout/varnel-list-card'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { NotesHighlightsRow } from '../../../ui/profile/notes-highlights-row'
import { VarnelGhost } from '../../../ui/states/varnel-ghost'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import filterStyles from './mark-filters.module.css'
import { NotesHighlightsController } from './notes-highlights-controller'
import styles from './notes-highlights-page.module.css'

type Props = PageProps<NotesHighlightsController>

const tabs = ['highlights', 'bookmarks'] as const

function NotesHighlightsPage({ controller }: Props) {
  const text = useText(VarnelNotesHighlightsPageText)
  const tab = controller.tab.value
  return (
    <VarnelPage
      title={text.title}
      backLabel={text.back}
      actions={
        tab === 'highlights' && controller.highlights.items.value.length > 0 && <Export controller={controller} />
      }
    >
      <VarnelTabs
        look="section"
        items={[text.tabHighlights, text.tabBookmarks]}
        index={tabs.indexOf(tab)}
        onChanged={(index) => controller.selectTab(tabs[index]!)}
      />
      {tab === 'highlights' ? <Highlights controller={controller} /> : <Bookmarks controller={controller} />}
    </VarnelPage>
  )
}

const Export = ({ controller }: Props) => (
  <VarnelButton
    label={useText(VarnelNotesHighlightsPageText).export}
    variant="plain"
    size="small"
    loading={controller.isExporting.value}
    onPressed={() => void controller.export()}
    data-key="notes-highlights-export"
  />
)

const someHighlight = ReaderHighlight({
  selected_text: 'xxxx xxxxx xxxxxxxx xxx xxxxxx xxxx xxxx',
  work_title: 'xxxxxxx',
})

function Highlights({ controller }: Props) {
  const text = useText(VarnelNotesHighlightsPageText)
  const summary = controller.summary.value
  const isLoading = controller.highlights.isLoading.value
  return (
    <>
      {summary && summary.highlights > 0 && <p class={styles.summary}>{text.summary(summary)}</p>}
      {isLoading && !summary && (
        <VarnelGhost>
          <p class={styles.summary}>{text.summary({ highlights: 10, notes: 10 })}</p>
        </VarnelGhost>
      )}
      {isLoading && controller.works.value.length === 0 && (
        <VarnelGhost>
          <VarnelTag label={text.filterAll} />
        </VarnelGhost>
      )}
      <WorkFilter controller={controller} />
      <div>
        <ListBody
          list={controller.highlights}
          text={text}
          sample={someHighlight}
          gap={12}
          empty={{ drawing: 'lamp', title: text.empty }}
          row={(highlight) => (
            <NotesHighlightsRow
              key={highlight.highlightId}
              highlight={highlight}
              onTap={() => openHighlight(highlight)}
            />
          )}
        />
      </div>
    </>
  )
}

function WorkFilter({ controller }: Props) {
  const text = useText(VarnelNotesHighlightsPageText)
  const works = controller.works.value
  if (works.length === 0) return null
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look of its own and is meant for forms.
    <div class={filterStyles.filters} role="group" aria-label={text.filterLabel}>
      {[[null, text.filterAll] as const, ...works].map(([id, title]) => (
        <VarnelTag
          key={id}
          label={title}
          selected={id === controller.workId.value}
          onTap={() => controller.selectWork(id)}
          data-key={`notes-filter-${id ?? 'all'}`}
        />
      ))}
    </div>
  )
}

const someBookmark = ReaderBookmark({ work_title: 'xxxxxxxx', chapter_title: 'xxxx xxxxx' })

function Bookmarks({ controller }: Props) {
  const text = useText(VarnelNotesHighlightsPageText)
  return (
    <div>
      <ListBody
        list={controller.bookmarks}
        text={{ ...text, retry: text.retry, loadFailed: text.bookmarksLoadFailed }}
        sample={someBookmark}
        gap={12}
        empty={{ drawing: 'lamp', title: text.bookmarksEmpty }}
        row={(bookmark) => <BookmarkRow key={bookmark.bookmarkId || undefined} bookmark={bookmark} />}
      />
    </div>
  )
}

function BookmarkRow({ bookmark }: { readonly bookmark: ReaderBookmark }) {
  const text = useText(VarnelNotesHighlightsPageText)
  const library = useText(PersonalLibraryText)
  const { workTitle, chapterNo, available, personalBookId, personalPosition, position } = bookmark
  const chapter = bookmark.chapterTitle.trim()
  const personal =
    chapter === '' && chapterNo < 1
      ? text.personalBook
      : text.personalSource({ source: library.unitLabel(chapter, chapterNo) })
  const place = personalBookId ? personal : chapter || (chapterNo > 0 ? text.bookmarkChapter({ no: chapterNo }) : '')
  const { textPrefix = '', textSuffix = '' } = personalPosition ?? position ?? {}
  const quote = `${textPrefix}${textSuffix}`.trim()
  return (
    <VarnelListCard
      semanticLabel={[workTitle, place, quote].filter(Boolean).join(' ')}
      onTap={() => openBookmark(bookmark)}
      data-key="notes-bookmark"
    >
      <span class={styles.bookmark}>
        <VarnelIcon name="bookmark" state="active" size={20} />
        <span class={styles.lines}>
          <span class={styles.title}>{workTitle}</span>
          {place && <span class={styles.place}>{place}</span>}
          {quote && <span class={styles.quote}>{quote}</span>}
          {!available && <span class={styles.place}>{text.unavailable}</span>}
        </span>
      </span>
    </VarnelListCard>
  )
}

export default pageModule({ page: NotesHighlightsPage, controller: () => new NotesHighlightsController() })
