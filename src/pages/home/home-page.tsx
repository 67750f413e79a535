import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { openNotificationCenter } from '../../common/guest/open-notification-center'
import { unreadCount } from '../../common/notifications/unread-count'
import { navigator } from '../../navigation/navigator'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelHomePageText } from '../../text/groups/home/home-text'
import { useText } from '../../text/use-text'
import { VarnelGlassTopBar } from '../../ui/glass/varnel-glass-top-bar'
import { SegmentedTabs } from '../../ui/tabs/segmented-tabs'
import { FeedStage } from './feed/feed-stage'
import { HomeController, type HomeMode } from './home-controller'
import styles from './home-page.module.css'

const modes: readonly HomeMode[] = ['immersive', 'glance']

function HomePage({ controller }: PageProps<HomeController>) {
  const mode = controller.mode.value
  const tools = controller.tools.value
  const hasMenuBar = mode === 'immersive' && controller.feed.list.items.value.length > 0
  return (
    <div class={styles.page}>
      <Mode isShown={mode === 'immersive'}>
        <FeedStage controller={controller} />
        {tools && <tools.parts.TrialMenuBar controller={controller} actions={tools.actions} />}
      </Mode>
      <Mode isShown={mode === 'glance'}>{tools && <tools.parts.GlanceGrid actions={tools.actions} />}</Mode>
      <TopBar controller={controller} />
      {tools && <tools.parts.UndoBar dismissing={tools.actions.dismissing} isRaised={hasMenuBar} />}
    </div>
  )
}

/** Once seen, a mode is kept as it was left. */
function Mode({ isShown, children }: { readonly isShown: boolean; readonly children: ComponentChildren }) {
  const wasShown = useRef(false)
  wasShown.current ||= isShown
  if (!wasShown.current) return null
  return (
    <div class={isShown ? styles.mode : `${styles.mode} ${styles.hidden}`} inert={!isShown}>
      {children}
    </div>
  )
}

function TopBar({ controller }: PageProps<HomeController>) {
  const text = useText(VarnelHomePageText)
  return (
    <div class={styles.topBar}>
      <VarnelGlassTopBar
        searchLabel={text.searchSemanticLabel}
        onSearch={() => void navigator.push('/home/search')}
        notificationsLabel={text.notificationsSemanticLabel}
        onNotifications={openNotificationCenter}
        unreadCount={unreadCount.value}
      >
        <SegmentedTabs
          glass
          items={[{ label: text.immersiveModeTab }, { label: text.quickBrowseModeTab }]}
          index={modes.indexOf(controller.mode.value)}
          onChanged={(index) => {
            controller.mode.value = modes[index]!
            void controller.bringTools()
          }}
        />
      </VarnelGlassTopBar>
    </div>
  )
}

export default pageModule({ page: HomePage, controller: () => new HomeController() })
