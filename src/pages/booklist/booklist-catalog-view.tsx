/*
 * Draws the works of a booklist: a shelf with the best ones and, where needed, a list of rows with
 * numbers and blurbs. Which of them appear depends on whether the catalog is long and whether a
 * tag is selected. Order and tag are kept in the controller's signals; the bars write them, and
 * the view draws again from what the catalog then shows. Shelf and rows open a work through the
 * same function. The ghost version uses the same shelf and row parts, so the layout holds when the
 * real works come.
 */
import type { ReaderFeedCollectionWork } from '../../api/collections/collection'
import type { KnownWork } from '../../common/route-arguments/works-routes'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { VarnelFormat } from '../../text/format'
import { VarnelBooklistDetailPageText } from '../../text/groups/booklist/booklist-detail-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelRating } from '../../ui/covers/varnel-rating'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelLanguageChip } from '../../ui/language/varnel-language-chip'
import { LazyList } from '../../ui/lists/lazy-list'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelWoodShelfRail } from '../../ui/shelf/varnel-wood-shelf-rail'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { BooklistCatalog, BooklistDetailSort } from './booklist-catalog'
import styles from './booklist-catalog-view.module.css'
import type { BooklistDetailController } from './booklist-detail-controller'
import { manageTags } from './tag-editor'

interface Props {
  readonly controller: BooklistDetailController
}

/**
 * Does nothing for a work without an id. What is known of the work goes along to its page.
 */
const open = (workId: string, known?: KnownWork) => void (workId && BookDetailPresenter.openPage(workId, known))

/** The best works on a shelf; of more than fit there, all of them below, in the order and of the group that is wanted. */
export function BooklistCatalogView({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { catalog, tags, core, management } = controller
  const best = catalog.best.value
  // The works for the rows below, in the chosen order and group, while the best ones fill the
  // shelf.
  const shown = catalog.shown.value
  const isLong = catalog.isLong.value
  // A short catalog shows either the shelf or the rows: the shelf without a tag, the rows with
  // one. A long catalog shows both, whatever tag is selected.
  const isFiltered = tags.selected.value !== null
  // An empty booklist still gets its shelf if the reader may edit it, because the slot for adding
  // the first book is on that shelf.
  if (best.length === 0 && !core.canEdit.value) return <VarnelPageState drawing="shelf" title={text.catalogEmpty} />
  // Built once and placed by length: on top in a short catalog, but under the bar with the order
  // in a long one, next to the rows it filters. Without works there is nothing to filter and it is
  // left out.
  const tagBar = best.length > 0 && tags.isShown.value && <TagBar controller={controller} />
  return (
    <>
      {!isLong && tagBar}
      {(isLong || !isFiltered) && (
        <section class={styles.shelf}>
          {best.length > 0 && <h2 class={styles.heading}>{text.topShelfTitle}</h2>}
          <VarnelWoodShelfRail
            books={best.map(({ workId, title, author, coverUrl }) => ({
              id: workId,
              title,
              semanticLabel: `${title} ${author}`,
              coverUrl,
              coverTitle: title,
            }))}
            onOpen={open}
            padding={20}
            keyPrefix="booklist-detail-top-"
            emptySlot={(width) => <FirstBookSlot width={width} onTap={() => void management.edit(true)} />}
          />
        </section>
      )}
      {isLong && <CatalogBar catalog={catalog} />}
      {isLong && tagBar}
      {(isLong || isFiltered) && (
        <div class={styles.exhibits}>
          {shown.length === 0 && <p class={styles.none}>{text.localTagEmpty}</p>}
          <LazyList
            // Another order or group begins anew.
            key={`${catalog.sort.value} ${tags.selected.value?.tagId}`}
            count={shown.length}
            gap={40}
            rowsAtFirst={8}
            row={(index) => <Exhibit key={shown[index]!.workId} catalog={catalog} work={shown[index]!} />}
          />
        </div>
      )}
    </>
  )
}

/**
 * The heading above the rows and the button for their order. The count is that of all works in the
 * booklist, so it doesn't change when a tag is selected.
 */
function CatalogBar({ catalog }: { readonly catalog: BooklistCatalog }) {
  const text = useText(VarnelBooklistDetailPageText)
  const sort = catalog.sort.value
  // Keyed by the kinds of order, and used both on the button and in the sheet, so the two can't
  // differ.
  const labels = { collection: text.sortDefault, rating: text.sortRating }
  const pick = async () => {
    const picked = await VarnelSheet.options<BooklistDetailSort>({
      title: text.sortTitle,
      options: [
        { label: labels.collection, description: text.sortDefaultHint, value: 'collection' },
        { label: labels.rating, value: 'rating' },
      ],
      selected: sort,
    })
    // Closing the sheet without a choice keeps the present order. A new one changes the key of the
    // list, which then starts again from its first rows.
    if (picked) catalog.sort.value = picked
  }
  return (
    <div class={styles.bar}>
      <h2 class={styles.heading}>{text.catalogAll({ count: catalog.works.value.length })}</h2>
      <VarnelButton
        label={labels[sort]}
        semanticLabel={`${text.sortAction} ${labels[sort]}`}
        variant="plain"
        size="small"
        trailing={<VarnelIcon name="chevronRight" size={14} color="currentColor" quarterTurns={1} />}
        onPressed={() => void pick()}
        data-key="booklist-detail-sort"
      />
    </div>
  )
}

/**
 * One chip for all works and one for each tag, with the button for managing tags only where the
 * reader may do so.
 */
function TagBar({ controller }: Props) {
  const text = useText(VarnelBooklistDetailPageText)
  const { tags, catalog } = controller
  const { items, canManage } = tags.all.value
  const selected = tags.selected.value
  // Holds the works of this booklist by id. A tag may still name others, which its count passes
  // over: with 3 ids of which 2 are found here, the chip says 2.
  const numbers = catalog.numbers.value
  return (
    <div class={styles.tags}>
      <VarnelTag
        label={text.localTagAll}
        selected={!selected}
        onTap={() => tags.select(null)}
        data-key="booklist-local-tag-all"
      />
      {items.map(({ tagId, name, workIds }) => (
        <VarnelTag
          key={tagId}
          label={text.localTagChip({ name, count: workIds.filter((id) => numbers.has(id)).length })}
          selected={selected?.tagId === tagId}
          onTap={() => tags.select(tagId)}
          data-key={`booklist-local-tag-${tagId}`}
        />
      ))}
      {canManage && (
        <VarnelButton
          label={text.localTagManage}
          variant="plain"
          size="small"
          onPressed={() => void manageTags(tags, catalog.works.peek())}
          data-key="booklist-local-tag-manage"
        />
      )}
    </div>
  )
}

/** One work with its place in the booklist, and why it stands there or else what it is about. */
function Exhibit({ catalog, work }: { readonly catalog: BooklistCatalog; readonly work: ReaderFeedCollectionWork }) {
  // A reason of nothing but spaces becomes empty and counts as none.
  const reason = work.recommendationReason?.trim()
  // The summary is asked for only without a reason. It is null while on its way, and the row draws
  // again when it comes.
  const blurb = reason || catalog.summaryOf(work.workId).value
  return <ExhibitRow work={work} number={catalog.numbers.value.get(work.workId) ?? 0} blurb={blurb} />
}

interface ExhibitRowProps {
  readonly work: ReaderFeedCollectionWork
  readonly number: number
  /** Null while it is on its way. */
  readonly blurb: string | null
}

/**
 * Draws one row from plain values, without the catalog, so the ghost rows can use it too. The
 * number is padded to two places: 7 shows as "07" and 120 stays "120". A blurb of null still gets
 * its element, while an empty one, where nothing is to come, gets none.
 */
function ExhibitRow({ work, number, blurb }: ExhibitRowProps) {
  const { workId, title, author, coverUrl, sourceLocale, ratingAverage } = work
  // Tests for null and undefined only, so an average of 0 still goes to the formatter.
  const rating = ratingAverage == null ? undefined : VarnelFormat.decimal(ratingAverage)
  // May find no language for the locale, and then the row has no chip.
  const language = VarnelSupportedLanguage.fromLocale(sourceLocale)
  // Builds the one label read aloud for the whole row. It starts with the title and joins on each
  // part that is there: without a rating it is title, author, blurb. The star is added only to a
  // rating that exists, as it would otherwise be read alone.
  const spoken = [author, rating && `★ ${rating}`, blurb].reduce<string>(
    (all, part) => (part ? VarnelSemantics.pair(all, part) : all),
    title,
  )
  return (
    <VarnelPressable
      class={styles.exhibit}
      onTap={() => open(workId, work)}
      aria-label={spoken}
      data-key={`booklist-detail-book-${workId}`}
    >
      <span class={styles.number}>{String(number).padStart(2, '0')}</span>
      <VarnelBookCover imageUrl={coverUrl} title={title} width={72} />
      <span class={styles.words}>
        <span class={styles.title} dir="auto">
          {title}
        </span>
        <span class={styles.facts}>
          <span class={styles.author}>{author}</span>
          {language && <VarnelLanguageChip language={language} />}
          {rating && <VarnelRating size={12} label={rating} />}
        </span>
        {blurb !== '' && (
          <span class={styles.blurb} dir="auto">
            {blurb}
          </span>
        )}
      </span>
    </VarnelPressable>
  )
}

/** The shape of the works while the booklist is on its way. */
export const GhostCatalog = ({ works }: { readonly works: readonly ReaderFeedCollectionWork[] }) => (
  <>
    <section class={styles.shelf}>
      <h2 class={styles.heading}>xxxxxxx</h2>
      <VarnelWoodShelfRail
        books={works.map(({ workId: id, title }) => ({ id, title, semanticLabel: title }))}
        onOpen={open}
        padding={20}
        keyPrefix="ghost-"
      />
    </section>
    <div class={styles.exhibits}>
      {works.map((work, place) => (
        <ExhibitRow key={work.workId} work={work} number={place + 1} blurb={'xxxx xxx '.repeat(6)} />
      ))}
    </div>
  </>
)

/**
 * The width comes from the shelf, so the slot takes the room that a book would have.
 */
interface FirstBookSlotProps {
  readonly width: number
  readonly onTap: () => void
}

/**
 * Stands on the empty shelf in place of books; a tap starts the editing of the booklist.
 */
function FirstBookSlot({ width, onTap }: FirstBookSlotProps) {
  const text = useText(VarnelBooklistDetailPageText)
  return (
    <VarnelPressable class={styles.slot} style={{ width: `${width}px` }} onTap={onTap} title={text.firstBookHint}>
      <span class={styles.slotCover}>
        <VarnelIcon name="plus" size={24} color="var(--text-tertiary)" />
      </span>
      <span class={styles.slotTitle}>{text.addFirstBook}</span>
    </VarnelPressable>
  )
}
