import { useLayoutEffect } from 'preact/hooks'
import { ListRefresh } from '../../../common/lists/list-body'
import { VarnelHomeGlanceText } from '../../../text/groups/home/home-glance-text'
import { useText } from '../../../text/use-text'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import type { HomeActions } from '../actions/home-actions'
import { GlanceBooklistCard, GlanceEssayCard, GlanceWorkCard } from './glance-cards'
import styles from './glance-grid.module.css'
import type { GlanceItem } from './home-glance'

interface GlanceGridProps {
  readonly actions: HomeActions
}

/** Two columns of small cards, for who looks around before reading. */
export function GlanceGrid({ actions }: GlanceGridProps) {
  const { glance } = actions
  const text = useText(VarnelHomeGlanceText)
  useLayoutEffect(() => glance.open(), [glance])
  return (
    <div class={styles.scroller} data-key="home-glance">
      <ListRefresh list={glance.list} text={text} />
      <Content actions={actions} />
    </div>
  )
}

function Content({ actions }: GlanceGridProps) {
  const { list } = actions.glance
  const text = useText(VarnelHomeGlanceText)
  if (list.isLoading.value) return <Skeleton />
  if (list.failure.value) {
    const retry = { label: text.retry, onPress: () => void list.load(), 'data-key': 'home-glance-retry' }
    return (
      <div class={styles.state}>
        <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} />
      </div>
    )
  }
  if (list.isEmpty.value) {
    return (
      <div class={styles.state} data-key="home-glance-empty">
        <VarnelPageState drawing="moon" title={text.empty} />
      </div>
    )
  }
  return (
    <div class={styles.columns} data-key="home-glance-grid">
      {inColumns(list.items.value).map((items, column) => (
        <div key={column} class={styles.column}>
          {items.map((item) => (
            <Card key={item.key} item={item} actions={actions} />
          ))}
        </div>
      ))}
    </div>
  )
}

function Card({ item, actions }: GlanceGridProps & { readonly item: GlanceItem }) {
  switch (item.kind) {
    case 'work':
      return <GlanceWorkCard item={item} actions={actions} />
    case 'booklist':
      return <GlanceBooklistCard item={item} actions={actions} />
    case 'essay':
      return <GlanceEssayCard essay={item.essay} actions={actions} />
  }
}

/** Each card goes below the shorter column. */
function inColumns(items: readonly GlanceItem[]): readonly (readonly GlanceItem[])[] {
  const columns: GlanceItem[][] = [[], []]
  const heights = [0, 0]
  for (const item of items) {
    const column = heights[0]! <= heights[1]! ? 0 : 1
    columns[column]!.push(item)
    heights[column]! += roughHeight(item)
  }
  return columns
}

/** In widths of a card. Nearly right is enough to keep the columns even. */
function roughHeight(item: GlanceItem): number {
  const picture = 1
  if (item.kind === 'booklist') return picture + 0.8
  if (item.kind === 'work') {
    const { work, hasCover } = item.feedWork
    const { summary, reasonText } = work
    return (hasCover ? picture : 0) + 0.6 + (summary ? 0.35 : 0) + (reasonText ? 0.1 : 0)
  }
  return (item.essay.coverImage ? picture : 0) + 0.4 + (item.essay.excerpt ? 0.45 : 0)
}

const ghosts = [true, false, true, true, false, true]

const Skeleton = () => (
  <VarnelSkeletonGroup>
    <div class={styles.columns} data-key="home-glance-skeleton">
      {[0, 1].map((column) => (
        <div key={column} class={styles.column}>
          {ghosts
            .filter((_, place) => place % 2 === column)
            .map((hasPicture, place) => (
              <div key={place} class={styles.ghost}>
                {hasPicture && (
                  <div class={styles.square}>
                    <VarnelSkeleton radius="var(--radius-lg)" />
                  </div>
                )}
                {[undefined, undefined, undefined, undefined, 72].map((width, line) => (
                  <VarnelSkeleton key={line} width={width} height={10} radius="var(--pill)" />
                ))}
              </div>
            ))}
        </div>
      ))}
    </div>
  </VarnelSkeletonGroup>
)
