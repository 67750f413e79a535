import { ReaderRecentDiscussion, ReaderRecentlyViewedItem } from '../../../api/reader/recently-viewed'
import { VarnelCollectionRow } from '../../../common/booklists/collection-row'
import { ListBody } from '../../../common/lists/list-body'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelFormat } from '../../../text/format'
import { VarnelHomeBooklistText } from '../../../text/groups/home/home-booklist-text'
import { VarnelRecentlyViewedPageText } from '../../../text/groups/profile/recently-viewed-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelListRow } from '../../../ui/layout/varnel-list-row'
import { VarnelSlideRow } from '../../../ui/lists/varnel-slide-row'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import { DiscussionCard } from './discussion-card'
import { RecentlyViewedController, recentTabs } from './recently-viewed-controller'
import styles from './records.module.css'

type Props = PageProps<RecentlyViewedController>

function RecentlyViewedPage({ controller }: Props) {
  const text = useText(VarnelRecentlyViewedPageText)
  const tab = controller.tab.value
  return (
    <VarnelPage
      title={text.title}
      backLabel={text.back}
      gap={16}
      actions={
        controller.canClear.value && (
          <VarnelButton
            label={text.clear}
            variant="plain"
            size="small"
            onPressed={() => void controller.clear()}
            data-key="recently-viewed-clear"
          />
        )
      }
    >
      <VarnelTabs
        look="section"
        items={recentTabs.map(text.tab)}
        index={recentTabs.indexOf(tab)}
        onChanged={(index) => {
          controller.tab.value = recentTabs[index]!
        }}
        data-key="recently-viewed-tabs"
      />
      <div key={tab}>
        {tab === 'works' && <Works controller={controller} />}
        {tab === 'collections' && <Booklists controller={controller} />}
        {tab === 'discussions' && <Discussions controller={controller} />}
      </div>
    </VarnelPage>
  )
}

const someWork = ReaderRecentlyViewedItem({ title: 'xxxxxxxx', author: 'xxxxx' })

function Works({ controller }: Props) {
  const text = useText(VarnelRecentlyViewedPageText)
  const count = controller.works.items.value.length
  return (
    <>
      {count > 0 && <p class={styles.summary}>{text.worksCount(count)}</p>}
      <ListBody
        list={controller.works}
        text={text}
        sample={someWork}
        gap={12}
        empty={{ drawing: 'lamp', title: text.empty('works') }}
        row={(work) => {
          const language = VarnelSupportedLanguage.fromLocale(work.sourceLocale)
          return (
            <VarnelSlideRow
              key={work.workId}
              removeLabel={text.delete}
              subject={work.title}
              onRemove={() => void controller.deleteWork(work)}
              data-key={`recently-viewed-work-${work.workId}`}
            >
              <VarnelListRow
                leading={<VarnelBookCover imageUrl={controller.coverOf(work)} title={work.title} width={56} />}
                title={work.title}
                subtitle={work.author}
                languageChip={language && <VarnelLanguageChip language={language} />}
                caption={work.lastSeenAt ? VarnelFormat.relativeTime(work.lastSeenAt) : undefined}
                onTap={() => void controller.openWork(work)}
              />
            </VarnelSlideRow>
          )
        }}
      />
    </>
  )
}

function Booklists({ controller }: Props) {
  const text = useText(VarnelRecentlyViewedPageText)
  const { bookCount: booksIn } = useText(VarnelHomeBooklistText)
  const entries = controller.booklists.value
  if (entries.length === 0) return <VarnelPageState drawing="shelf" title={text.empty('collections')} />
  return (
    <div class={styles.rows}>
      {entries.map(({ id, title, covers, avatarUrl, subtitle, bookCount, viewedAt, collectionId }) => (
        <VarnelCollectionRow
          key={id}
          title={title}
          covers={covers}
          avatarUrl={avatarUrl}
          subtitle={[subtitle, bookCount === null ? '' : booksIn(bookCount)].filter(Boolean).join(' · ')}
          meta={text.viewedAt({ time: VarnelFormat.relativeTime(viewedAt) })}
          onTap={() => void controller.openBooklist(collectionId)}
          data-key={`recently-viewed-collection-${id}`}
        />
      ))}
    </div>
  )
}

const somePost = ReaderRecentDiscussion({ user: 'xxxxx', body: 'xxxx xxxxx xxxxxxxx xxxx', collection_title: 'xxxxxx' })

function Discussions({ controller }: Props) {
  const text = useText(VarnelRecentlyViewedPageText)
  return (
    <ListBody
      list={controller.discussions}
      text={text}
      sample={somePost}
      gap={12}
      empty={{ drawing: 'letter', title: text.empty('discussions') }}
      row={(post) => (
        <VarnelSlideRow
          key={post.id}
          removeLabel={text.delete}
          subject={post.body}
          onRemove={() => void controller.deleteDiscussion(post)}
          data-key={`recently-viewed-discussion-${post.id}`}
        >
          <DiscussionCard
            booklist={post}
            authorName={post.user}
            avatarUrl={post.avatarUrl}
            createdAt={post.createdAt ?? post.lastSeenAt}
            body={post.body}
            likeCount={post.likeCount ?? undefined}
            replyCount={post.replyCount ?? undefined}
            footnote={
              post.user && post.lastSeenAt
                ? text.viewedAt({ time: VarnelFormat.relativeTime(post.lastSeenAt) })
                : undefined
            }
            onTap={() => void controller.openBooklist(post.collectionId, post.id)}
          />
        </VarnelSlideRow>
      )}
    />
  )
}

export default pageModule({ page: RecentlyViewedPage, controller: () => new RecentlyViewedController() })
