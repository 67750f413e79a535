import { type Json, jsonMap } from '../../core/json'
import { invalidResponse } from '../../net/backend-api-error'

/** One thing said of a work, such as "mood.gentle", with its name in the answer's language. */
export interface ClassificationValue {
  readonly key: string
  readonly axis: string
  readonly value: string
  readonly label: string
}

const keyPattern = /^[a-z][a-z0-9_]*\.[a-z][a-z0-9_]*$/

export function requiredText(map: Json, name: string): string {
  const text = map[name]
  if (typeof text !== 'string' || text.trim() === '') throw invalidResponse()
  return text
}

/** Keys such as "mood.gentle". */
export function requiredClassificationKeys(value: unknown): readonly string[] {
  if (!Array.isArray(value) || !value.every((key) => typeof key === 'string' && keyPattern.test(key))) {
    throw invalidResponse()
  }
  return value
}

function requiredMaps(value: unknown): readonly Json[] {
  if (!Array.isArray(value)) throw invalidResponse()
  return value.map((item) => jsonMap(item))
}

export function ClassificationValue(map: Json): ClassificationValue {
  const [key, axis, value] = ['key', 'axis', 'value'].map((name) => requiredText(map, name)) as [string, string, string]
  if (key !== `${axis}.${value}` || !keyPattern.test(key)) throw invalidResponse()
  requiredText(map, 'axis_label')
  return { key, axis, value, label: requiredText(map, 'label') }
}

/** What is said of a work; only what is known of it, once each. */
export function CatalogClassification(map: Json): readonly ClassificationValue[] {
  if (map.status !== 'current' && map.status !== 'partial') return []
  const values = requiredMaps(map.fields)
    .filter(({ value_state }) => value_state === 'known' || value_state === 'mixed')
    .flatMap((field) => requiredMaps(field.values).map((item) => [field.axis, ClassificationValue(item)] as const))
    .filter(([axis, item]) => item.axis === axis && item.value !== 'unknown')
  return [...new Map(values.map(([, item]) => [item.key, item])).values()]
}

/** Every value that the server knows; none while it has switched classifications off. */
export function ClassificationDictionary(map: Json): readonly ClassificationValue[] {
  if (typeof map.enabled !== 'boolean') throw invalidResponse()
  return map.enabled ? requiredMaps(map.values).map(ClassificationValue) : []
}
