import { VarnelBooklistShelfCard } from '../../common/booklists/booklist-shelf-card'
import type { VarnelBooklistCover } from '../../common/booklists/collection-row'
import { ListBody } from '../../common/lists/list-body'
import type { PagedList } from '../../common/lists/paged-list'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import { navigator } from '../../navigation/navigator'
import { VarnelUserHomePageText } from '../../text/groups/users/user-home-text'
import { useText } from '../../text/use-text'

interface SomeBooklist {
  readonly collectionId: string
  readonly title: string
  readonly bookCount: number
  readonly books: readonly VarnelBooklistCover[]
}

interface BooklistCardsProps<T> {
  readonly list: PagedList<T>
  readonly emptyText: string
}

const sample: SomeBooklist = { collectionId: '', title: 'xxxxxxxx', bookCount: 8, books: [] }

/** Somebody's booklists, one below the other. */
export function BooklistCards<T extends SomeBooklist>({ list, emptyText }: BooklistCardsProps<T>) {
  const text = useText(VarnelUserHomePageText)
  return (
    <ListBody<SomeBooklist>
      list={list}
      gap={20}
      sample={sample}
      text={text}
      empty={{ drawing: 'shelf', title: emptyText }}
      row={({ collectionId, title, bookCount, books }) => (
        <VarnelBooklistShelfCard
          key={collectionId}
          title={title}
          bookCount={bookCount}
          covers={books}
          onTap={() => void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId))}
          data-key={`user-home-booklist-${collectionId}`}
        />
      )}
      compact
    />
  )
}
