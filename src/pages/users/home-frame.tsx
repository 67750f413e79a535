import type { ComponentChildren } from 'preact'
import { BackendApiError, backendMessageOr } from '../../net/backend-api-error'
import type { Failure } from '../../platform/failure'
import { VarnelFormat } from '../../text/format'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'
import { VarnelAvatar } from '../../ui/covers/varnel-avatar'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { VarnelPage } from '../../ui/page/varnel-page'
import { ProfileStatRow } from '../../ui/profile/profile-stat-row'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelTabs } from '../../ui/tabs/varnel-tabs'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './home-frame.module.css'
import type { HomeTab, HomeTabs } from './home-tabs'

interface Resident {
  readonly displayName: string
  readonly avatarUrl: string | null
  readonly bio: string
}

interface HomeFrameProps {
  readonly title: string
  /** At the end of the bar. */
  readonly barAction?: ComponentChildren
  /** Null until the profile is there. */
  readonly resident: Resident | null
  /** Why there is nothing to show. */
  readonly failure: Failure | null
  readonly onRetry: () => void
  /** Returns whether all that is shown is new. */
  readonly onRefresh: () => Promise<boolean>
  /** Below what they say of themselves. */
  readonly notice?: string | null
  readonly action?: ComponentChildren
  readonly stats: readonly {
    readonly name: Parameters<VarnelUserHomePageText['statLabel']>[0]
    /** Null while nobody can say. */
    readonly count: number | null
  }[]
  readonly tabs: HomeTabs
  /** What stands under a tab. */
  readonly section: (tab: HomeTab) => ComponentChildren
  /** Above the tabs. */
  readonly children?: ComponentChildren
}

const somebody: Resident = { displayName: 'xxxxxxxx', avatarUrl: null, bio: 'xxxxxxx xxxxxxxxxxxx xxxxxxxx' }

/** The frame of everybody's home page: the profile, some numbers, and lists under tabs. */
export function HomeFrame(props: HomeFrameProps) {
  const { title, barAction, resident, failure, onRetry, onRefresh, tabs, section, children } = props
  const text = useText(VarnelUserHomePageText)
  const refresh = async () => {
    if (!(await onRefresh())) VarnelToast.show(text.loadFailed)
  }
  if (failure) {
    const isGone = failure instanceof BackendApiError && failure.isGone
    const retry = { label: text.retry, onPress: onRetry, 'data-key': 'user-home-retry' }
    return (
      <VarnelPage title={title} backLabel={text.back}>
        <VarnelPageState
          drawing="letter"
          title={isGone ? backendMessageOr(failure, text.loadFailed) : text.loadFailed}
          action={isGone ? undefined : retry}
        />
      </VarnelPage>
    )
  }
  const selected = tabs.selected.value
  return (
    <VarnelPage title={title} backLabel={text.back} actions={barAction} gap={24}>
      <div>
        <PullToRefresh onRefresh={refresh} />
        {resident ? (
          <Header {...props} resident={resident} />
        ) : (
          <VarnelGhost>
            <Header {...props} resident={somebody} />
          </VarnelGhost>
        )}
      </div>
      {children}
      <section class={styles.lists}>
        <div class={styles.tabs}>
          <VarnelTabs
            look="section"
            items={tabs.names.map((name) => text.tabLabel(name))}
            index={tabs.names.indexOf(selected)}
            onChanged={(index) => tabs.select(tabs.names[index]!)}
            data-key="user-home-tabs"
          />
        </div>
        <div key={selected} class={styles.section}>
          {section(selected)}
        </div>
      </section>
    </VarnelPage>
  )
}

function Header({ resident, notice, action, stats }: HomeFrameProps & { readonly resident: Resident }) {
  const text = useText(VarnelUserHomePageText)
  const { displayName: name, avatarUrl, bio } = resident
  const items = stats.map(({ name, count }) => ({
    label: text.statLabel(name),
    value: count === null ? '–' : VarnelFormat.count(count),
  }))
  return (
    <div class={styles.header}>
      <VarnelAvatar name={name} imageUrl={avatarUrl} size={76} semanticLabel={text.avatarSemanticLabel({ name })} />
      <h2 class={styles.name}>{name}</h2>
      {bio.trim() && (
        <p class={styles.bio} dir="auto">
          {bio.trim()}
        </p>
      )}
      {notice && <p class={styles.notice}>{notice}</p>}
      {action && <div class={styles.action}>{action}</div>}
      {items.length > 0 && (
        <div class={styles.stats}>
          <ProfileStatRow items={items} />
        </div>
      )}
    </div>
  )
}
