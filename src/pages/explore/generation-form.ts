import { batch, signal } from '@preact/signals'
import type { CollectionGenerationPreferences } from '../../api/collections/collection-generation-api'
import { jsonMap } from '../../core/json'
import { model, objects, text, textOrNull, texts } from '../../core/model'
import { onChange } from '../../core/on-change'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { ContentTextLimits } from '../../text/content-text-limits'

export const mostReferences = 20
/** Of languages, and of genres. */
export const mostChoices = 8
export const longestNotes = 4000

/** A book that the reader likes: one of the catalogue, or any that they can name. */
export interface ReferenceBook {
  readonly id: string | null
  readonly title: string
}

interface Wish {
  readonly prompt: string
  readonly notes: string
  readonly locales: readonly string[]
  readonly categories: readonly string[]
  readonly references: readonly ReferenceBook[]
}

const reference = model<ReferenceBook>({ id: textOrNull('id'), title: text('title') })

const readWish = model<Wish>({
  prompt: text('prompt'),
  notes: text('notes'),
  locales: (map) => texts('locales')(map).slice(0, mostChoices),
  categories: (map) => texts('categories')(map).slice(0, mostChoices),
  references: (map) =>
    objects(
      'references',
      reference,
    )(map)
      .filter(({ title }) => title !== '')
      .slice(0, mostReferences),
})

const storedWish: AccountRecord<Wish> = {
  key: 'reader.collection_generation_form',
  fromJson: (json) => readWish(jsonMap(json)),
}

/** What a reader wishes for. It is kept on the device for their account, and waits there for them to come back. */
export class GenerationForm {
  private readonly storage = find(localStorageService)
  private readonly endings
  readonly prompt = signal('')
  readonly notes = signal('')
  /** The book that is being typed. */
  readonly typedReference = signal('')
  readonly references = signal<readonly ReferenceBook[]>([])
  readonly locales = signal<readonly string[]>([])
  readonly categories = signal<readonly string[]>([])

  constructor() {
    this.restore()
    this.endings = [
      onChange(
        () => JSON.stringify(this.wish),
        () => this.storage.userId && this.storage.writeRecord(storedWish, this.wish),
      ),
      onChange(presentAccount, () => this.restore()),
    ]
  }

  get preferences(): CollectionGenerationPreferences {
    const references = this.references.value
    const titles = references.length > 0 && `Reference books: ${JSON.stringify(references.map(({ title }) => title))}`
    return {
      seedWorkIds: references.flatMap(({ id }) => id ?? []),
      sourceLocales: this.locales.value,
      categoryKeys: this.categories.value,
      additionalDescription: [titles, this.notes.value.trim()].filter(Boolean).join('\n'),
    }
  }

  get hasPreferences(): boolean {
    const { sourceLocales, categoryKeys, additionalDescription } = this.preferences
    return sourceLocales.length + categoryKeys.length > 0 || additionalDescription !== ''
  }

  get isTooLong(): boolean {
    return ContentTextLimits.length(this.preferences.additionalDescription) > longestNotes
  }

  /** A book of the catalogue takes the place of the same one that was typed. */
  addReference = (typed: string, id: string | null = null): void => {
    const title = typed.trim()
    const references = this.references.peek()
    if (title === '') return
    const isSame = (other: ReferenceBook) =>
      id !== null && other.id !== null ? other.id === id : other.title.toLowerCase() === title.toLowerCase()
    const known = references.find(isSame)
    if (!known && references.length >= mostReferences) return
    if (!known) this.references.value = [...references, { id, title }]
    else if (id !== null && known.id === null) {
      this.references.value = references.map((other) => (other === known ? { id, title } : other))
    }
    this.typedReference.value = ''
  }

  removeReference = (reference: ReferenceBook): void => {
    this.references.value = this.references.peek().filter((other) => other !== reference)
  }

  toggle = (choices: 'locales' | 'categories', key: string): void => {
    const chosen = this[choices].peek()
    if (chosen.includes(key)) this[choices].value = chosen.filter((other) => other !== key)
    else if (chosen.length < mostChoices) this[choices].value = [...chosen, key]
  }

  close = (): void => {
    for (const end of this.endings) end()
  }

  private get wish(): Wish {
    return {
      prompt: this.prompt.value,
      notes: this.notes.value,
      locales: this.locales.value,
      categories: this.categories.value,
      references: this.references.value,
    }
  }

  private restore(): void {
    const wish = this.storage.userId ? this.storage.readRecord(storedWish) : readWish({})
    batch(() => {
      this.prompt.value = wish.prompt
      this.notes.value = wish.notes
      this.locales.value = wish.locales
      this.categories.value = wish.categories
      this.references.value = wish.references
      this.typedReference.value = ''
    })
  }
}
