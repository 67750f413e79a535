import type { TextElement } from './text-control'

/** The fields of a form by name, so that its controller can lead the reader to one. */
export class FieldFocus<Name extends string> {
  private readonly fields = new Map<Name, TextElement>()
  private awaited: Name | null = null

  /** For the field's `inputRef`. */
  refTo = (name: Name) => (field: TextElement | null) => {
    if (!field) this.fields.delete(name)
    else this.fields.set(name, field)
    if (field && this.awaited === name) this.moveTo(name)
  }

  /** A field that isn't there yet takes the focus as it comes. */
  moveTo(name: Name): void {
    const field = this.fields.get(name)
    this.awaited = field ? null : name
    field?.focus()
  }
}
