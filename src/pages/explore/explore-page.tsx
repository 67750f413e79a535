import type { ComponentChildren, RefObject } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { openNotificationCenter } from '../../common/guest/open-notification-center'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { useText } from '../../text/use-text'
import { VarnelGlassTopBar } from '../../ui/glass/varnel-glass-top-bar'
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
          unreadCount={0}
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

/** The sections side by side: a swipe goes on to the next one. */
function Sections({ controller }: Props) {
  const row = useRef<HTMLDivElement>(null)
  const follow = useSnappedSections(row, controller)
  const section = (name: ExploreSection, content: ComponentChildren) => (
    <div class={styles.section} inert={controller.section.value !== name} data-key={`explore-${name}`}>
      <div class={styles.column}>{content}</div>
    </div>
  )
  return (
    <div ref={row} class={styles.sections} onScroll={follow}>
      {section('findBooks', <FindBooksView controller={controller.findBooks} />)}
      {section('discussion', <DiscussionView controller={controller.discussion} />)}
      {section('trending', <TrendingView controller={controller.trending} />)}
    </div>
  )
}

/** Keeps the row at the chosen section, also when it changes its width, and chooses the one that a swipe led to. */
function useSnappedSections(row: RefObject<HTMLDivElement | null>, controller: ExploreController) {
  const width = useRef(0)
  const settle = () => {
    const element = row.current!
    const section = element.children[exploreSections.indexOf(controller.section.peek())] as HTMLElement
    width.current = element.clientWidth
    element.scrollTo({ left: section.offsetLeft, behavior: 'instant' })
  }
  const placeOf = ({ scrollLeft, clientWidth }: HTMLElement) => Math.round(Math.abs(scrollLeft) / clientWidth)
  const shown = controller.section.value
  useLayoutEffect(() => {
    // A swipe is there already, or nearly.
    if (placeOf(row.current!) !== exploreSections.indexOf(shown)) settle()
  }, [shown])
  useLayoutEffect(() => {
    const observer = new ResizeObserver(settle)
    observer.observe(row.current!)
    return () => observer.disconnect()
  }, [])
  return () => {
    const element = row.current!
    if (element.clientWidth === width.current) controller.select(exploreSections[placeOf(element)]!)
  }
}

export default pageModule({ page: ExplorePage, controller: () => new ExploreController() })
