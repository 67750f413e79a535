import { UserProfile } from '../../api/profile/user-profile'
import type { ReaderHighlight } from '../../api/reader/highlight'
import { openNotificationCenter } from '../../common/guest/open-notification-center'
import { openHighlight } from '../../common/marks/open-mark'
import { unreadCount } from '../../common/notifications/unread-count'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelProfilePageText } from '../../text/groups/profile/profile-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { VarnelGlassIconButton } from '../../ui/glass/varnel-glass-icon-button'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelQuoteCard } from '../../ui/layout/varnel-quote-card'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { ProfileStatRow } from '../../ui/profile/profile-stat-row'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { ProfileController } from './profile-controller'
import styles from './profile-page.module.css'
import { ReadingCard } from './reading-card'

type Props = PageProps<ProfileController>

function ProfilePage({ controller }: Props) {
  const revisit = controller.revisit.value
  return (
    <div class={styles.page}>
      <div class={styles.scroller}>
        <div class={styles.column}>
          <PullToRefresh onRefresh={controller.refresh} />
          <Header controller={controller} />
          <Stats controller={controller} />
          <div class={styles.reading}>
            <ReadingCard week={controller.week.value} latestTitle={controller.latestTitle.value} />
            <EntryTiles />
          </div>
          {revisit && <RevisitCard highlight={revisit} />}
          {controller.isRevisitSettled.value ? (
            <ServiceRows />
          ) : (
            <VarnelGhost>
              <ServiceRows />
            </VarnelGhost>
          )}
        </div>
      </div>
      <TopBar controller={controller} />
    </div>
  )
}

function TopBar({ controller }: Props) {
  const text = useText(VarnelProfilePageText)
  return (
    <div class={styles.bar}>
      <div data-key="open-settings">
        <VarnelGlassIconButton
          label={text.settingsAction}
          icon="settings"
          onTap={() => void controller.openSettings()}
        />
      </div>
      <VarnelGlassIconButton
        label={text.notificationsAction}
        icon="bell"
        count={unreadCount.value}
        onTap={openNotificationCenter}
      />
    </div>
  )
}

const somebody = UserProfile({ display_name: 'xxxxxxxx', bio: 'xxxx xxxxxxx xxxxxx' })

function Header({ controller }: Props) {
  const text = useText(VarnelProfilePageText)
  const profile = controller.profile.value
  if (profile) return <Identity profile={profile} onTap={() => void controller.openHome()} />
  if (controller.hasFailed.value) {
    const retry = { label: text.retry, onPress: controller.retryProfile }
    return <VarnelPageState title={text.profileLoadFailed} action={retry} compact />
  }
  return (
    <VarnelGhost>
      <Identity profile={somebody} />
    </VarnelGhost>
  )
}

interface IdentityProps {
  readonly profile: UserProfile
  readonly onTap?: () => void
}

/** The name and the words that are still being checked show already: only the reader sees them here. */
function Identity({ profile, onTap }: IdentityProps) {
  const text = useText(VarnelProfilePageText)
  const change = profile.pendingChangeRequest?.status === 'pending_review' ? profile.pendingChangeRequest : null
  const name = change?.requestedDisplayName || profile.displayName
  const bio = change?.requestedBio || profile.bio
  return (
    <VarnelPressable class={styles.identity} onTap={onTap} aria-label={text.openHome} data-key="profile-home-entry">
      <VarnelAvatar name={name} imageUrl={profile.avatarUrl} size={56} />
      <span class={styles.words}>
        <span class={styles.name} dir="auto">
          {name}
        </span>
        {bio && (
          <span class={styles.bio} dir="auto">
            {bio}
          </span>
        )}
      </span>
      <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
    </VarnelPressable>
  )
}

function Stats({ controller }: Props) {
  const text = useText(VarnelProfilePageText)
  const stats = controller.stats.value
  const counts = { following: stats?.followingCount, followers: stats?.followerCount }
  const items = (['following', 'followers'] as const).map((kind) => ({
    label: text.statLabel(kind),
    value: counts[kind] === undefined ? text.unavailable : VarnelFormat.count(counts[kind]),
    semanticLabel: text.statSemanticLabel(kind),
    onTap: () => void controller.openFollowList(kind),
  }))
  return <ProfileStatRow items={items} />
}

const entries = [
  { name: 'readingMarks', icon: 'note', route: '/profile/reading-marks' },
  { name: 'recentlyViewed', icon: 'clock', route: '/profile/recently-viewed' },
  { name: 'likedContent', icon: 'heart', route: '/profile/liked-content' },
] as const

function EntryTiles() {
  const { entryTitle } = useText(VarnelProfilePageText)
  return (
    <div class={styles.tiles}>
      {entries.map(({ name, icon, route }) => (
        <VarnelPressable
          key={name}
          class={styles.tile}
          onTap={() => void navigator.push(route)}
          data-key={`profile-${name}`}
        >
          <VarnelIcon name={icon} state="active" size={20} />
          <span class={styles.tileTitle}>{entryTitle(name)}</span>
          <span class={styles.shade}>
            <VarnelIcon name={icon} state="active" size={56} color="var(--accent)" />
          </span>
        </VarnelPressable>
      ))}
    </div>
  )
}

function RevisitCard({ highlight }: { readonly highlight: ReaderHighlight }) {
  const text = useText(VarnelProfilePageText)
  const { selectedText, workTitle, chapterNo } = highlight
  const source = text.revisitLine(workTitle, chapterNo)
  return (
    <section class={styles.revisit}>
      <h2 class={styles.label}>{text.revisitTitle}</h2>
      <VarnelPressable
        class={styles.quote}
        onTap={() => openHighlight(highlight)}
        aria-label={VarnelSemantics.list([selectedText, source])}
        data-key="profile-revisit"
      >
        <VarnelQuoteCard quote={selectedText} signature={source ?? undefined} maxLines={4} />
      </VarnelPressable>
    </section>
  )
}

const services = [
  { name: 'spending', icon: 'wallet', route: '/profile/spending' },
  { name: 'creatorBenefits', icon: 'edit', route: '/profile/creator-benefits' },
  { name: 'feedback', icon: 'comment', route: '/profile/feedback' },
] as const

function ServiceRows() {
  const { serviceTitle } = useText(VarnelProfilePageText)
  return (
    <VarnelSettingGroup>
      {services.map(({ name, icon, route }) => (
        <VarnelPressable
          key={name}
          class={styles.service}
          pressedScale={1}
          onTap={() => void navigator.push(route)}
          data-key={`profile-${name}`}
        >
          <VarnelIcon name={icon} state="active" size={20} />
          <span class={styles.serviceTitle}>{serviceTitle(name)}</span>
          <VarnelIcon name="chevronRight" size={16} color="var(--text-tertiary)" />
        </VarnelPressable>
      ))}
    </VarnelSettingGroup>
  )
}

export default pageModule({ page: ProfilePage, controller: () => new ProfileController() })
