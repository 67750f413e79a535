import type { ComponentChildren } from 'preact'
import { openNotificationCenter } from '../../common/guest/open-notification-center'
import { unreadCount } from '../../common/notifications/unread-count'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { useText } from '../../text/use-text'
import { VarnelGlassTopBar } from '../../ui/glass/varnel-glass-top-bar'
import { SwipedPanes } from '../../ui/tabs/swiped-panes'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { DiscussionView } from './discussion-view'
import { ExploreController, type ExploreSection, exploreSections } from './explore-controller'
import styles from './explore-page.module.css'
import { FindBooksView } from './find-books-view'
import { reportEntry } from './open-from-explore'
import { TrendingView } from './trending-view'

type Props = PageProps<ExploreController>

function openSearch() {
  reportEntry('link', 'search')
  void navigator.push('/home/search')
}

function ExplorePage({ controller }: Props) {
  const text = useText(VarnelExplorePageText)
  const home = useText(VarnelHomePageText)
  return (
    <div class={styles.page}>
      <div class={styles.bar} style={{ padding: VarnelGlassTopBar.floatingPadding }}>
        <VarnelGlassTopBar
          searchLabel={text.searchEntry}
          onSearch={openSearch}
          notificationsLabel={home.notificationsSemanticLabel}
          onNotifications={openNotificationCenter}
          unreadCount={unreadCount.value}
        >
          <VarnelTabs
            look="segmented"
            glass
            items={text.sectionTabs}
            index={exploreSections.indexOf(controller.section.value)}
            onChanged={(index) => controller.select(exploreSections[index]!)}
            data-key="explore-section-tabs"
          />
        </VarnelGlassTopBar>
      </div>
      <Sections controller={controller} />
    </div>
  )
}

function Sections({ controller }: Props) {
  const section = (name: ExploreSection, content: ComponentChildren) => (
    <div class={styles.column} data-key={`explore-${name}`}>
      {content}
    </div>
  )
  return (
    <SwipedPanes
      index={exploreSections.indexOf(controller.section.value)}
      onChanged={(index) => controller.select(exploreSections[index]!)}
    >
      {section('findBooks', <FindBooksView controller={controller.findBooks} />)}
      {section('discussion', <DiscussionView controller={controller.discussion} />)}
      {section('trending', <TrendingView controller={controller.trending} />)}
    </SwipedPanes>
  )
}

export default pageModule({ page: ExplorePage, controller: () => new ExploreController() })
