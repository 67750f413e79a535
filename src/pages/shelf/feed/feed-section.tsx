import type { ReaderFeedActivity } from '../../../api/shelf/reader-activity-api'
import { ListBody, ListRefresh } from '../../../common/lists/list-body'
import { VarnelShelfPageText } from '../../../text/groups/shelf/shelf-text'
import { useText } from '../../../text/use-text'
import type { ShelfController } from '../shelf-controller'
import { ShelfFilterBar } from '../shelf-filter-bar'
import styles from '../shelf-page.module.css'
import { ActivityRow } from './activity-row'
import { shelfFeedFilters } from './shelf-feed'

const sample: ReaderFeedActivity = {
  activityId: '',
  type: 'update',
  actorId: '',
  actorDisplayName: 'Somebody',
  actorAvatarUrl: null,
  sourceLocale: null,
  title: 'What they have done here',
  targetType: '',
  targetId: '',
  likeCount: 1,
  commentCount: 1,
  time: '1 hour ago',
  createdAt: null,
}

/** News of whom and what the reader follows. */
export function FeedSection({ controller }: { readonly controller: ShelfController }) {
  const text = useText(VarnelShelfPageText)
  const { feed } = controller
  return (
    <>
      <ListRefresh list={feed.list} text={text} />
      <div class={`${styles.section} ${styles.column}`}>
        <ShelfFilterBar
          filters={shelfFeedFilters}
          chosen={feed.filter.value}
          label={text.feedFilter}
          onChosen={(filter) => {
            feed.filter.value = filter
          }}
        />
        <ListBody
          list={feed.list}
          isWanted={feed.isWanted}
          pulledAbove
          row={(activity) => (
            <ActivityRow
              key={activity.activityId}
              activity={activity}
              onTap={() => void controller.openActivity(activity)}
            />
          )}
          sample={sample}
          text={{ ...text, loadMoreFailed: text.feedLoadMoreFailed }}
          empty={{ drawing: 'letter', title: feed.filter.value === 'all' ? text.feedEmpty : text.feedEmptyFiltered }}
        />
      </div>
    </>
  )
}
