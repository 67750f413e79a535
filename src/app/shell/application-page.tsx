import type { ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect } from 'preact/hooks'
import { type ApplicationTab, applicationTab } from '../../common/application-tab'
import { GuestSignInPrompt } from '../../common/guest/guest-sign-in-prompt'
import { type PageProps, pageModule } from '../../navigation/route'
import { TrialSkeleton } from '../../pages/home/trial/trial-skeleton'
import { VarnelNavText } from '../../text/groups/app/nav-text'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { useText } from '../../text/use-text'
import { VarnelBottomNavigationBar } from '../../ui/bars/varnel-bottom-navigation-bar'
import { VarnelOfflineBanner } from '../../ui/bars/varnel-offline-banner'
import { usePageStandIns } from '../page-stand-ins'
import { ApplicationController, allTabs } from './application-controller'
import styles from './application-page.module.css'
import { guestProfile, type TabPage, tabPages } from './tab-page'

function ApplicationPage({ controller }: PageProps<ApplicationController>) {
  const nav = useText(VarnelNavText)
  const { offlineSnapshot } = useText(VarnelRootText)
  const isOffline = controller.offlineSince.value !== null
  return (
    <div class={styles.shell} data-page-keys>
      {isOffline && <VarnelOfflineBanner text={offlineSnapshot} />}
      <div class={isOffline ? `${styles.tabs} ${styles.belowBanner}` : styles.tabs}>
        {allTabs.filter(controller.isVisited).map((tab) => {
          const isCurrent = tab === applicationTab.value
          return (
            <main key={tab} class={isCurrent ? styles.tab : `${styles.tab} ${styles.hidden}`} inert={!isCurrent}>
              {controller.isInvitation(tab) ? (
                <GuestTab tab={tab} />
              ) : (
                <TabContent tab={tabPages[tab]} loading={tab === 'home' && <TrialSkeleton />} />
              )}
            </main>
          )
        })}
      </div>
      <VarnelBottomNavigationBar
        current={controller.currentDestination}
        labels={{ home: nav.home, explore: nav.explore, create: nav.create, library: nav.shelf, profile: nav.profile }}
        onDestinationSelected={controller.selectDestination}
        onCreate={controller.selectCreate}
      />
    </div>
  )
}

function GuestTab({ tab }: { readonly tab: ApplicationTab }) {
  useLayoutEffect(() => {
    if (tab === 'profile') guestProfile.visit()
  }, [tab])
  if (tab === 'profile') return <TabContent tab={guestProfile} />
  return (
    <div class={styles.invitation}>
      <GuestSignInPrompt kind={tab === 'shelf' ? 'shelfTab' : 'create'} />
    </div>
  )
}

/** A tab's page, or what stands in for it until it has come. */
export function TabContent({ tab, loading }: { readonly tab: TabPage; readonly loading?: ComponentChildren }) {
  const standIns = usePageStandIns()
  const open = tab.current.value
  const trouble = tab.trouble.value
  useEffect(() => open?.controller.markShown(), [open])
  const shown = open ? <open.page controller={open.controller} /> : loading || standIns.loading
  return <>{trouble ? standIns.failed(trouble) : shown}</>
}

export default pageModule({ page: ApplicationPage, controller: () => new ApplicationController() })
