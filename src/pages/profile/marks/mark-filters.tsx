import type { Signal } from '@preact/signals'
import { VarnelReadingMarksBookPageText } from '../../../text/groups/profile/reading-marks-book-text'
import { useText } from '../../../text/use-text'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import styles from './mark-filters.module.css'
import { type ReadingMarkFilter, readingMarkFilters } from './reading-mark'

interface MarkFiltersProps {
  readonly filter: Signal<ReadingMarkFilter>
  readonly counts: Readonly<Record<string, number>>
}

export function MarkFilters({ filter, counts }: MarkFiltersProps) {
  const text = useText(VarnelReadingMarksBookPageText)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look of its own and is meant for forms.
    <div class={styles.filters} role="group" aria-label={text.filterLabel}>
      {readingMarkFilters.map((name) => (
        <VarnelTag
          key={name}
          label={text.filter(name, { count: counts[name] ?? 0 })}
          selected={name === filter.value}
          onTap={() => {
            filter.value = name
          }}
          data-key={`reading-marks-filter-${name}`}
        />
      ))}
    </div>
  )
}
