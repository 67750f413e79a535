import type { ComponentChildren } from 'preact'
import { typeCardKeys, typeCardKinds } from '../../api/explore/type-card-kind'
import { bookTagKeys } from '../../core/book-tags'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { textNow, useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { usePicture } from '../../ui/images/use-picture'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { FindBooksController } from './find-books-controller'
import { FittedLabel } from './fitted-label'
import styles from './type-tiles.module.css'

interface TypeTile {
  readonly id: string
  readonly label: string
  readonly imageUrl?: string | null
  /** There are no books of this kind; a tap says so. */
  readonly dimmed?: boolean
  readonly onTap: () => void
}

const drawnTypes = new Set([
  'fantasy',
  'mystery',
  'sci_fi',
  'light_novel',
  'romance',
  'literary',
  'adventure',
  'crime',
  'historical',
  'humor_satire',
  'suspense',
  'more',
])

const drawingOf = (key: string) => (drawnTypes.has(key) ? `asset:assets/images/explore_types/${key}.webp` : null)

/** What most readers look for. */
const favouriteGenres = ['fantasy', 'mystery', 'sci_fi', 'light_novel', 'romance']
const favouriteTags = ['fantasy', 'mystery', 'science_fiction', 'romance', 'suspense']

/** The favourites in their order, then the rest in theirs. */
function favouritesFirst<T>(items: readonly T[], favourites: readonly string[], keyOf: (item: T) => string) {
  const first = favourites.flatMap((key) => items.findLast((item) => keyOf(item) === key) ?? [])
  return [...first, ...items.filter((item) => !favourites.includes(keyOf(item)))]
}

function useTypeTiles(controller: FindBooksController): readonly TypeTile[] {
  const text = useText(VarnelExplorePageText)
  const tags = useText(VarnelBookTagText)
  const catalogue = controller.catalogue.value
  if (controller.hasBookTags) {
    return favouritesFirst(bookTagKeys.content, favouriteTags, (key) => key).map((key) => ({
      id: key,
      label: tags.label('content', key),
      imageUrl: drawingOf(key === 'science_fiction' ? 'sci_fi' : key),
      onTap: () => controller.openContentTag(key),
    }))
  }
  if (!catalogue?.lengthFilters) {
    return typeCardKinds.map((kind) => {
      const key = typeCardKeys[kind]
      const dimmed = catalogue?.items.find((category) => category.key === key)?.workCount === 0
      const explain = () => VarnelToast.show(textNow(VarnelExplorePageText).typeCardEmptyHint)
      const onTap = dimmed ? explain : () => controller.openTypeCard(kind)
      return { id: key, label: text.typeCardTitle(kind), imageUrl: drawingOf(key), dimmed, onTap }
    })
  }
  const hasOwnPictures = catalogue.items.some(({ imageUrl }) => imageUrl)
  const categories = hasOwnPictures
    ? catalogue.items
    : favouritesFirst(catalogue.items, favouriteGenres, ({ key }) => key)
  return categories.map(({ key, displayName, imageUrl }) => ({
    id: key,
    label: displayName,
    imageUrl: hasOwnPictures ? imageUrl : drawingOf(key),
    onTap: () => controller.openGenre(key),
  }))
}

/** Five kinds of books, and a sixth tile that leads to all others. */
export function TypeGrid({ controller }: { readonly controller: FindBooksController }) {
  const text = useText(VarnelExplorePageText)
  const tiles = useTypeTiles(controller)
  if (controller.areTypesPending.value) {
    return (
      <VarnelSkeletonGroup>
        <Grid data-key="explore-type-grid-skeleton">
          {[0, 1, 2, 3, 4, 5].map((place) => (
            <div key={place} class={styles.place}>
              <VarnelSkeleton height="100%" radius="var(--radius)" />
            </div>
          ))}
        </Grid>
      </VarnelSkeletonGroup>
    )
  }
  const openAll = () => void VarnelSheet.show(({ close }) => <MoreTypes tiles={tiles} onPicked={() => close()} />)
  return (
    <Grid data-key="explore-type-grid">
      {tiles.slice(0, 5).map((tile, place) => (
        <Tile key={tile.id} tile={tile} place={place} />
      ))}
      <Tile
        isMore
        place={5}
        tile={{
          id: 'more',
          label: text.moreTypes,
          imageUrl: drawingOf('more'),
          onTap: controller.hasBookTags ? () => void controller.openTagFilter() : openAll,
        }}
      />
    </Grid>
  )
}

const Grid = ({ children, ...rest }: { readonly children: ComponentChildren; readonly 'data-key': string }) => (
  <div {...rest} class={styles.grid}>
    {children}
  </div>
)

const grounds = ['#d97742, #8e3f16', '#7a6f61, #2b2620', '#9c9182, #463e34', '#f0a972, #b85a28', '#bcb3a4, #7a6f61']

interface TileProps {
  readonly tile: TypeTile
  readonly place: number
  readonly isMore?: boolean
}

function Tile({ tile, place, isMore = false }: TileProps) {
  const { state, image } = usePicture(tile.imageUrl)
  const colors = isMore ? '#b85a28, #463e34' : grounds[place % grounds.length]
  return (
    <VarnelPressable
      class={styles.tile}
      style={{ background: `linear-gradient(to bottom right, ${colors})`, opacity: tile.dimmed ? 0.45 : 1 }}
      onTap={tile.onTap}
      aria-label={tile.label}
      data-key={`explore-type-${tile.id}`}
    >
      {image && <img {...image} class={styles.picture} data-shown={state === 'shown'} alt="" />}
      {image && <span class={styles.shade} />}
      <span class={styles.foot}>
        <FittedLabel label={tile.label} size={14} isOneLine={isMore} />
        {isMore && <VarnelIcon name="chevronRight" size={14} color="currentColor" />}
      </span>
    </VarnelPressable>
  )
}

function MoreTypes({ tiles, onPicked }: { readonly tiles: readonly TypeTile[]; readonly onPicked: () => void }) {
  const text = useText(VarnelExplorePageText)
  const pick = ({ onTap }: TypeTile) => {
    onPicked()
    onTap()
  }
  return (
    <>
      <VarnelSheetHeader title={text.browseByType} />
      <div class={styles.all}>
        {tiles.map((tile) => (
          <VarnelTag key={tile.id} label={tile.label} onTap={() => pick(tile)} />
        ))}
      </div>
    </>
  )
}
