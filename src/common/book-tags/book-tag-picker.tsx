import type { ComponentChildren } from 'preact'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import { type BookTagAxis, bookTagKeys } from '../../core/book-tags'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelSemantics } from '../../text/semantics'
import { useText } from '../../text/use-text'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { BookTagLabels } from './book-tag-labels'
import styles from './book-tag-picker.module.css'

/** How many tags a work may have; a form, it has one. */
export const mostBookTags = { content: 3, domain: 5 } as const

interface BookTagPickerProps {
  readonly selection: BookTagSelection
  /** Left out, the tags are only shown. */
  readonly onToggle?: (axis: BookTagAxis, key: string) => void
}

/** The tags that authors give a work. Whoever keeps the selection sees to its limits. */
export function BookTagPicker({ selection, onToggle }: BookTagPickerProps) {
  const text = useText(VarnelBookTagText)
  if (!onToggle) {
    const entries = BookTagLabels.entries(selection, text)
    if (entries.length === 0) return <p class={styles.note}>{text.emptySelection}</p>
    return (
      <div class={styles.tags}>
        {entries.map(({ axis, key, label }) => (
          <VarnelTag key={`${axis}.${key}`} label={label} />
        ))}
      </div>
    )
  }
  const section = (axis: BookTagAxis, note: string, counter?: ComponentChildren) => (
    <section key={axis} data-key={`book-tag-picker-${axis}`}>
      <div class={styles.head}>
        <h3 class={styles.title}>{text.axisLabel(axis)}</h3>
        <span class={styles.note}>{note}</span>
        {counter && <span class={styles.counter}>{counter}</span>}
      </div>
      <div class={styles.tags}>
        {bookTagKeys[axis].map((key) => (
          <VarnelTag
            key={key}
            label={text.label(axis, key)}
            selected={BookTagSelection.contains(selection, axis, key)}
            onTap={() => onToggle(axis, key)}
            data-key={`book-tag-pick-${axis}-${key}`}
          />
        ))}
      </div>
    </section>
  )
  const upTo = (need: string, max: number) => VarnelSemantics.pair(need, text.upTo({ max }))
  const counter = (current: number, max: number) => text.counter({ current, max })
  const { content, domain } = mostBookTags
  const domains = selection.domainKeys.length
  return (
    <div class={styles.picker}>
      <p class={styles.note}>{text.pickerHint}</p>
      {section('form', VarnelSemantics.pair(text.required, text.single))}
      {section('content', upTo(text.required, content), counter(selection.contentKeys.length, content))}
      {BookTagSelection.allowsDomain(selection) &&
        section('domain', upTo(text.optional, domain), domains > 0 && counter(domains, domain))}
    </div>
  )
}
