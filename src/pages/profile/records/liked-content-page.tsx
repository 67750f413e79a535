import { likedKinds, ReaderLikedItem } from '../../../api/reader/reader-liked-content-api'
import { VarnelContentCard } from '../../../common/comments/varnel-content-card'
import { ListBody } from '../../../common/lists/list-body'
import { navigator } from '../../../navigation/navigator'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelCommentItemText } from '../../../text/groups/components/comment-item-text'
import { VarnelLikedContentPageText } from '../../../text/groups/profile/liked-content-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import { ProfileSearchField } from '../profile-search-field'
import { DiscussionCard } from './discussion-card'
import { LikedContentController } from './liked-content-controller'

type Props = PageProps<LikedContentController>

/** The names under which the texts know the kinds. */
const names = {
  chapter_comment: 'chapterComment',
  paragraph_comment: 'paragraphComment',
  work_review: 'workReview',
  collection_discussion_post: 'discussion',
} as const

const sample = ReaderLikedItem({
  kind: 'chapter_comment',
  user_display_name: 'xxxxxx',
  body: 'xxxx xxxxx xxxxxxxx xxx',
  work_title: 'xxxxxxx',
})

function LikedContentPage({ controller }: Props) {
  const text = useText(VarnelLikedContentPageText)
  const { items } = controller
  const kind = controller.kind.value
  return (
    <VarnelPage
      title={text.title}
      backLabel={text.back}
      gap={16}
      actions={
        <VarnelButton
          label={text.essayFavorites}
          variant="plain"
          size="small"
          onPressed={() => void navigator.push('/profile/essay-favorites')}
          data-key="liked-content-essay-favorites"
        />
      }
    >
      {items.items.value.length > 0 && (
        <ProfileSearchField
          text={controller.search}
          hint={text.searchHint}
          clearLabel={text.clearSearch}
          data-key="liked-content-search"
        />
      )}
      <VarnelTabs
        look="section"
        items={likedKinds.map((name) => text.tabLabel(names[name]))}
        index={likedKinds.indexOf(kind)}
        onChanged={(index) => {
          controller.kind.value = likedKinds[index]!
        }}
        data-key="liked-content-tabs"
      />
      <div key={kind}>
        <ListBody
          list={items}
          text={text}
          sample={sample}
          gap={12}
          isWanted={controller.isWanted}
          empty={
            controller.isSearching.value
              ? { title: text.searchEmpty, compact: true }
              : { drawing: 'letter', title: text.empty(names[kind]) }
          }
          row={(item) => <LikedCard key={`${item.kind} ${item.id}`} controller={controller} item={item} />}
        />
      </div>
    </VarnelPage>
  )
}

function LikedCard({ controller, item }: Props & { readonly item: ReaderLikedItem }) {
  const { displayName } = useText(VarnelCommentItemText)
  const { kind, id, authorName, avatarUrl, createdAt, body, likeCount, replyCount, liked } = item
  const card = {
    avatarUrl,
    createdAt,
    body,
    likeCount,
    replyCount,
    liked,
    isLikePending: controller.isLikePending(item),
    onLike: () => controller.toggleLike(item),
    onTap: () => controller.open(item),
    'data-key': `liked-content-${kind}-${id}`,
  }
  if (kind === 'collection_discussion_post') return <DiscussionCard {...card} authorName={authorName} booklist={item} />
  return (
    <VarnelContentCard
      {...card}
      authorName={displayName(authorName)}
      rating={item.rating ?? undefined}
      cover={<VarnelBookCover imageUrl={item.workCoverUrl} title={item.workTitle} height={32} />}
      targetTitle={item.workTitle}
      targetSubtitle={kind === 'work_review' ? null : item.chapterTitle}
    />
  )
}

export default pageModule({ page: LikedContentPage, controller: () => new LikedContentController() })
