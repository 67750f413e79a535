import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { LazyList } from '../../ui/lists/lazy-list'
import { PullToRefresh } from '../../ui/lists/pull-to-refresh'
import { useNearView } from '../../ui/lists/use-near-view'
import { VarnelGhost } from '../../ui/states/varnel-ghost'
import { VarnelPageState, type VarnelPageStateProps } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import styles from './list-body.module.css'
import type { PagedList } from './paged-list'

interface ListText {
  readonly loadFailed: string
  readonly retry: string
  /** Says that a tap on it tries again. */
  readonly loadMoreFailed?: string
  readonly refreshFailed?: string
  /** Stands below the last item of all. */
  readonly noMore?: string
}

/** As far as it is drawn, a list of something more is one of this as well. */
type ShownList<T> = Omit<PagedList<T>, 'edit' | 'put' | 'update' | 'remove' | 'first'>

interface ListBodyProps<T> {
  readonly list: ShownList<T>
  readonly row: (item: T, index: number) => ComponentChildren
  /** An item with words of a usual length; its row, without the words, shows while the first page is on its way. */
  readonly sample: T
  /** The page's own texts for what went wrong. */
  readonly text: ListText
  readonly empty: VarnelPageStateProps
  /** Between the rows, in pixels. */
  readonly gap?: number
  /** Inside cards and sheets, whose scrolling belongs to somebody else. */
  readonly compact?: boolean
  /** Where the list is only the last part of a page, which has its `ListRefresh` at its top. */
  readonly pulledAbove?: boolean
  /** Enough rows to fill any screen; fewer where they are high. */
  readonly rowsAtFirst?: number
  /** For a list of which the reader sees only a part. */
  readonly isWanted?: (item: T) => boolean
}

type RefreshProps<T> = Pick<ListBodyProps<T>, 'list' | 'text'>

/** Pulls the list anew. Stands first in what scrolls. */
export function ListRefresh<T>({ list, text }: RefreshProps<T>) {
  const refresh = async () => {
    if (!(await list.refresh()) && !list.failure.peek()) VarnelToast.show(text.refreshFailed ?? text.loadFailed)
  }
  return <PullToRefresh onRefresh={refresh} />
}

/** A paged list in whatever state it is. Stands in something that scrolls: the next page is asked for before it is reached. */
export function ListBody<T>({ gap = 0, compact = false, pulledAbove = false, ...rest }: ListBodyProps<T>) {
  return (
    <>
      {!compact && !pulledAbove && <ListRefresh list={rest.list} text={rest.text} />}
      <Content {...rest} gap={gap} compact={compact} />
    </>
  )
}

function Content<T>({ isWanted = () => true, ...props }: ListBodyProps<T>) {
  const { list, row, sample, text, empty, gap, compact, rowsAtFirst } = props
  if (list.isLoading.value) {
    return (
      <VarnelGhost>
        <div class={styles.ghosts} style={{ gap: `${gap}px` }}>
          {Array.from({ length: Math.min(compact ? 3 : 8, rowsAtFirst ?? 8) }, (_, index) => (
            <div key={index}>{row(sample, index)}</div>
          ))}
        </div>
      </VarnelGhost>
    )
  }
  if (list.failure.value) {
    const retry = { label: text.retry, onPress: () => void list.load(), 'data-key': 'list-retry' }
    return <VarnelPageState drawing="letter" title={text.loadFailed} action={retry} compact={compact} />
  }
  const items = list.items.value.filter(isWanted)
  const isEmpty = list.isEmpty.value || (items.length === 0 && list.end.value === 'end')
  if (isEmpty) return <VarnelPageState compact={compact} {...empty} />
  return (
    <>
      {items.length === 0 && list.end.value === 'paused' && <VarnelPageState compact={compact} {...empty} />}
      <LazyList
        isOfItems
        count={items.length}
        gap={gap}
        rowsAtFirst={rowsAtFirst}
        row={(index) => row(items[index]!, index)}
      />
      <ListEnd list={list} text={text} />
    </>
  )
}

/** What stands below the last row, also of lists that draw themselves: asks for more as soon as the reader comes near. */
export function ListEnd<T>({ list, text }: Pick<ListBodyProps<T>, 'list' | 'text'>) {
  const place = useRef<HTMLDivElement>(null)
  const isNear = useNearView(place)
  const { loadMore } = useText(VarnelRootText)
  const end = list.end.value
  const isWanted = isNear && end === 'more' && !list.isRefreshing.value
  useLayoutEffect(() => {
    if (isWanted) void list.more()
  }, [isWanted, list])
  return (
    <div class={styles.end}>
      <div ref={place} class={styles.ahead} />
      {end === 'loading' && <VarnelSpinner size={20} />}
      {end === 'paused' && (
        <VarnelButton label={loadMore} variant="plain" size="small" onPressed={() => void list.more()} />
      )}
      {end === 'end' && text.noMore && <p>{text.noMore}</p>}
      {end === 'failed' && (
        <>
          {!text.loadMoreFailed && <p>{text.loadFailed}</p>}
          <VarnelButton
            label={text.loadMoreFailed ?? text.retry}
            variant="plain"
            size="small"
            onPressed={() => void list.more()}
          />
        </>
      )}
    </div>
  )
}
