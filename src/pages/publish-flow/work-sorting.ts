import { computed, signal } from '@preact/signals'
import { BookTagSelection } from '../../api/explore/book-tag-selection'
import type { AuthorCatalog, AuthorCatalogItem } from '../../api/publishing/author-catalog'
import { mostBookTags } from '../../common/book-tags/book-tag-picker'
import type { BookTagAxis } from '../../core/book-tags'
import { jsonMap } from '../../core/json'
import { Latest } from '../../core/latest'
import { trimmedTexts } from '../../core/model'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelErrorText } from '../../text/groups/app/error-text'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { PublishCore } from './publish-core'

const mostCategories = 5
const mostPresetTags = 10

const toggled = (keys: readonly string[], key: string, most: number): readonly string[] => {
  if (keys.includes(key)) return keys.filter((other) => other !== key)
  return keys.length < most ? [...keys, key] : keys
}

/** Where a new work stands among the others: its kind of book, its tags. The server's catalogue says what there is. */
export class WorkSorting {
  private readonly loads: Latest
  readonly catalog = signal<AuthorCatalog | null>(null)
  readonly bookTags = signal<BookTagSelection>(BookTagSelection.none)
  readonly categoryKeys = signal<readonly string[]>([])
  readonly presetTags = signal<readonly string[]>([])

  constructor(private readonly core: PublishCore) {
    this.loads = new Latest(core.life)
    core.keep({
      write: () => ({
        book_tags: BookTagSelection.toJson(this.bookTags.value),
        category_keys: this.categoryKeys.value,
        preset_tags: this.presetTags.value,
      }),
      read: (release) => {
        this.bookTags.value = BookTagSelection.fromJson(jsonMap(release, 'book_tags'))
        this.categoryKeys.value = trimmedTexts('category_keys')(release).slice(0, mostCategories)
        this.presetTags.value = trimmedTexts('preset_tags')(release).slice(0, mostPresetTags)
      },
    })
  }

  get isLoading() {
    return this.loads.busy
  }

  readonly failure = computed((): VarnelInlineError | null => {
    const failure = this.loads.failure.value
    return failure && (() => backendMessageOr(failure, textNow(VarnelErrorText).requestFailed))
  })

  readonly usesBookTags = computed(() => this.catalog.value?.hasBookTags === true)

  load = (): Promise<void> =>
    this.loads.show(this.core.api.catalog(), (catalog) => {
      this.catalog.value = catalog
    })

  /** Drops what the catalogue doesn't offer any more. */
  dropUnknown = (): void => {
    const catalog = this.catalog.peek()
    if (!catalog) return
    const known = (keys: readonly string[], items: readonly AuthorCatalogItem[]) =>
      keys.filter((key) => items.some((item) => item.key === key))
    this.categoryKeys.value = known(this.categoryKeys.peek(), catalog.categories)
    this.presetTags.value = known(this.presetTags.peek(), catalog.tags)
  }

  /** Why the work can't go out as it is sorted. */
  readonly problem = computed((): VarnelInlineError | null => {
    if (!this.catalog.value) return this.failure.value ?? (() => textNow(VarnelErrorText).requestFailed)
    if (this.usesBookTags.value) {
      if (this.bookTags.value.formKey === null) return () => textNow(VarnelBookTagText).formRequired
      return BookTagSelection.isCompleteForPublish(this.bookTags.value)
        ? null
        : () => textNow(VarnelBookTagText).contentRequired
    }
    return this.categoryKeys.value.length > 0 ? null : () => textNow(VarnelPublishFlowPageText).categoryKeysHint
  })

  categoryLabel = (key: string): string =>
    textNow(VarnelPublishFlowPageText).catalogCategory(key) ??
    this.catalog.value?.categories.find((item) => item.key === key)?.displayName ??
    key

  /** In the catalogue's order. */
  readonly chosenTagLabels = computed(() =>
    (this.catalog.value?.tags ?? [])
      .filter(({ key }) => this.presetTags.value.includes(key))
      .map(({ displayName }) => displayName),
  )

  toggleBookTag = (axis: BookTagAxis, key: string): void => {
    const limit = axis === 'form' ? undefined : mostBookTags[axis]
    const before = this.bookTags.peek()
    const after = BookTagSelection.toggle(before, axis, key, limit)
    if (JSON.stringify(after) !== JSON.stringify(before)) this.bookTags.value = after
    else if (limit) {
      const { contentLimit, domainLimit } = textNow(VarnelBookTagText)
      VarnelToast.show((axis === 'content' ? contentLimit : domainLimit)({ max: limit }))
    }
  }

  toggleCategory = (key: string): void => {
    this.categoryKeys.value = toggled(this.categoryKeys.peek(), key, mostCategories)
  }

  togglePresetTag = (key: string): void => {
    this.presetTags.value = toggled(this.presetTags.peek(), key, mostPresetTags)
  }
}
