import { ReaderUserListItem } from '../../../api/users/reader-user-api'
import { ListBody } from '../../../common/lists/list-body'
import type { FollowListArgs } from '../../../common/route-arguments/people-routes'
import { openUserHomeCallback } from '../../../common/users/open-user-home'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelCommentItemText } from '../../../text/groups/components/comment-item-text'
import { VarnelFollowListPageText } from '../../../text/groups/profile/follow-list-text'
import { VarnelUserHomePageText } from '../../../text/groups/users/user-home-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelPage } from '../../../ui/page/varnel-page'
import { ProfileSearchField } from '../profile-search-field'
import { FollowListController } from './follow-list-controller'
import styles from './follow-list-page.module.css'

type Props = PageProps<FollowListController>

const sample = ReaderUserListItem({ display_name: 'xxxxxxxx', bio: 'xxxx xxxxxxxxx xxxxx' })

function FollowListPage({ controller }: Props) {
  const text = useText(VarnelFollowListPageText)
  const { users, isSearching, args } = controller
  const total = users.first.value?.total ?? 0
  return (
    <VarnelPage title={text.kindTitle(args.kind)} backLabel={text.back} gap={16}>
      {(total > 0 || isSearching) && (
        <>
          <p class={styles.count}>{text.count(total)}</p>
          <ProfileSearchField
            text={controller.searchText}
            hint={text.searchHint}
            clearLabel={text.clearSearch}
            onChanged={controller.search}
            data-key="follow-list-search"
          />
        </>
      )}
      <div>
        <ListBody
          list={users}
          text={text}
          sample={sample}
          gap={16}
          empty={
            isSearching ? { title: text.searchEmpty, compact: true } : { drawing: 'lamp', title: text.empty(args.kind) }
          }
          row={(user) => <FollowListRow key={user.userId} controller={controller} user={user} />}
        />
      </div>
    </VarnelPage>
  )
}

function FollowListRow({ controller, user }: Props & { readonly user: ReaderUserListItem }) {
  const home = useText(VarnelUserHomePageText)
  const name = useText(VarnelCommentItemText).displayName(user.displayName)
  const isFollowing = controller.isFollowing(user)
  return (
    <div class={styles.row} data-key={`follow-list-user-${user.userId}`}>
      <VarnelPressable
        class={styles.person}
        onTap={openUserHomeCallback(user.userId)}
        aria-label={home.openSemanticLabel({ name })}
      >
        <VarnelAvatar name={name} imageUrl={user.avatarUrl} size={36} />
        <span class={styles.words}>
          <span class={styles.name} dir="auto">
            {name}
          </span>
          {user.bio.trim() && (
            <span class={styles.bio} dir="auto">
              {user.bio}
            </span>
          )}
        </span>
      </VarnelPressable>
      <VarnelButton
        label={isFollowing ? home.followed : home.follow}
        semanticLabel={isFollowing ? home.unfollowSemanticLabel({ name }) : home.followSemanticLabel({ name })}
        variant={isFollowing ? 'bordered' : 'filled'}
        size="small"
        onPressed={() => controller.toggleFollow(user)}
        data-key={`follow-list-follow-${user.userId}`}
      />
    </div>
  )
}

export default pageModule({
  page: FollowListPage,
  controller: (args: FollowListArgs) => new FollowListController(args),
})
