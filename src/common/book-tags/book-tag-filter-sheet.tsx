import type { BookTagSelection } from '../../api/explore/book-tag-selection'
import { type BookTagAxis, bookTagKeys } from '../../core/book-tags'
import { VarnelFormat } from '../../text/format'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { PersonalLibraryText } from '../../text/groups/own-books/personal-library-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelRemovableChip } from '../../ui/controls/varnel-removable-chip'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { BookTagFilterController, type BookTagFilterOptions, type ChosenLanguages } from './book-tag-filter-controller'
import styles from './book-tag-filter-sheet.module.css'
import { BookTagLabels } from './book-tag-labels'

interface Applied {
  readonly tags: BookTagSelection
  readonly languages: ChosenLanguages
}

interface Props {
  readonly filter: BookTagFilterController
}

export const BookTagFilterSheet = {
  /** What the reader applied; nothing when they closed the sheet without that. */
  show(options: BookTagFilterOptions): Promise<Applied | undefined> {
    const filter = new BookTagFilterController(options)
    return VarnelSheet.show<Applied>(
      ({ close }) => (
        <Body filter={filter} onApply={() => close({ tags: filter.selection, languages: filter.languages })} />
      ),
      { controller: filter, height: 600, padding: '32px 0 20px' },
    )
  },
}

function Body({ filter, onApply }: Props & { readonly onApply: () => void }) {
  const text = useText(VarnelBookTagText)
  const count = filter.selectedCount
  const pane = filter.pane.value
  return (
    <>
      <div class={styles.header}>
        <VarnelSheetHeader title={text.sheetTitle} trailing={count > 0 ? String(count) : undefined} />
      </div>
      <div class={styles.middle}>
        <Rail filter={filter} />
        {pane === 'languages' ? (
          <LanguagePane filter={filter} />
        ) : (
          // A fresh pane starts with its first line.
          <TagPane key={pane} filter={filter} axis={pane} />
        )}
      </div>
      <Summary filter={filter} />
      <ActionBar filter={filter} onApply={onApply} />
    </>
  )
}

function Rail({ filter }: Props) {
  const text = useText(VarnelBookTagText)
  const library = useText(PersonalLibraryText)
  const pane = filter.pane.value
  return (
    <div class={styles.rail}>
      {filter.showsTags &&
        filter.axes.value.map((axis) => (
          <RailItem
            key={axis}
            label={text.axisLabel(axis)}
            count={BookTagLabels.entries(filter.selection, text).filter((entry) => entry.axis === axis).length}
            selected={pane === axis}
            onTap={() => filter.open(axis)}
            data-key={`book-tag-rail-${axis}`}
          />
        ))}
      {filter.offersLanguages && (
        <RailItem
          label={library.fieldSourceLanguage}
          count={filter.languages.size}
          selected={pane === 'languages'}
          onTap={() => void filter.pickLanguages()}
          data-key="search-source-language"
        />
      )}
    </div>
  )
}

interface RailItemProps {
  readonly label: string
  readonly count: number
  readonly selected: boolean
  readonly onTap: () => void
  readonly 'data-key': string
}

function RailItem({ label, count, selected, ...rest }: RailItemProps) {
  const text = useText(VarnelBookTagText)
  const chosen = count > 0 ? text.railSelected({ count }) : null
  return (
    <VarnelPressable
      {...rest}
      class={styles.railItem}
      aria-pressed={selected}
      aria-label={chosen ? VarnelSemantics.pair(label, chosen) : label}
    >
      <span class={styles.railLabel}>{label}</span>
      {chosen && <span class={styles.railCount}>{chosen}</span>}
    </VarnelPressable>
  )
}

const skeletonWidths = [52, 72, 64, 96, 60, 84, 56, 76, 68, 92, 60, 80]

function TagPane({ filter, axis }: Props & { readonly axis: BookTagAxis }) {
  const text = useText(VarnelBookTagText)
  const chosen = BookTagLabels.entries(filter.selection, text).filter((entry) => entry.axis === axis)
  const labelOf = (key: string) => {
    const count = filter.countOf(axis, key)
    const label = text.label(axis, key)
    return count === null ? label : `${label} ${VarnelFormat.count(count)}`
  }
  return (
    <div class={styles.pane} data-key={`book-tag-pane-${axis}`}>
      <h3 class={styles.paneTitle}>{text.axisLabel(axis)}</h3>
      <p class={styles.hint}>{text.filterHint(axis)}</p>
      {filter.isCountingTags ? (
        <VarnelSkeletonGroup semanticLabel={text.countsLoading}>
          <div class={styles.tags} data-key={`book-tag-skeleton-${axis}`}>
            {skeletonWidths.map((width, place) => (
              <VarnelSkeleton key={place} width={width} height={28} radius="var(--pill)" />
            ))}
          </div>
        </VarnelSkeletonGroup>
      ) : (
        <div class={styles.tags} data-key={`book-tag-tags-${axis}`}>
          <VarnelTag
            label={text.all}
            selected={chosen.length === 0}
            onTap={() => filter.clearAxis(axis)}
            data-key={`book-tag-all-${axis}`}
          />
          {bookTagKeys[axis].map((key) => (
            <VarnelTag
              key={key}
              label={labelOf(key)}
              selected={chosen.some((entry) => entry.key === key)}
              onTap={() => filter.toggle(axis, key)}
              data-key={`book-tag-${axis}-${key}`}
            />
          ))}
        </div>
      )}
      {axis === 'content' && filter.axes.value.includes('domain') && (
        <VarnelPressable class={styles.nudge} onTap={() => filter.open('domain')}>
          {text.domainHint}
          <VarnelIcon name="chevronRight" size={16} color="currentColor" />
        </VarnelPressable>
      )}
    </div>
  )
}

function LanguagePane({ filter }: Props) {
  const text = useText(VarnelBookTagText)
  const library = useText(PersonalLibraryText)
  const count = filter.languages.size
  return (
    <div class={styles.pane}>
      <VarnelButton
        label={library.fieldSourceLanguage}
        variant="neutral"
        size="large"
        loading={filter.isLoadingLanguages.value}
        onPressed={() => void filter.pickLanguages()}
        data-key="search-language-picker-open"
      />
      {count > 0 && <p class={styles.hint}>{text.railSelected({ count })}</p>}
    </div>
  )
}

function Summary({ filter }: Props) {
  const text = useText(VarnelBookTagText)
  return (
    <div class={styles.summary} data-key="book-tag-summary">
      <span class={styles.summaryLabel}>{text.summaryLabel}</span>
      {filter.selectedCount === 0 && <span class={styles.summaryLabel}>{text.summaryEmpty}</span>}
      {BookTagLabels.entries(filter.selection, text).map(({ axis, key, label }) => (
        <VarnelRemovableChip key={`${axis}.${key}`} label={label} onRemove={() => filter.toggle(axis, key)} />
      ))}
      {[...filter.languages].map(([code, label]) => (
        <VarnelRemovableChip key={code} label={label} onRemove={() => filter.removeLanguage(code)} />
      ))}
    </div>
  )
}

function ActionBar({ filter, onApply }: Props & { readonly onApply: () => void }) {
  const text = useText(VarnelBookTagText)
  const count = filter.resultCount.value
  return (
    <div class={styles.actions}>
      <VarnelButton
        label={text.reset}
        variant="bordered"
        size="large"
        onPressed={filter.selectedCount > 0 ? filter.reset : undefined}
        data-key="book-tag-reset"
      />
      <VarnelButton
        label={count === null ? text.showResults : text.showResultCount(count)}
        size="large"
        onPressed={onApply}
        data-key="book-tag-apply"
      />
    </div>
  )
}
