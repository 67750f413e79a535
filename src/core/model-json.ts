/**
 * What a model has read, as the server would send it, so that the same model reads it again from the device. Only for models
 * whose fields are named after the server's keys.
 */
export function modelJson(value: unknown): unknown {
  if (value instanceof Date) return value.toISOString()
  if (value instanceof Map) return [...value.values()].map(modelJson)
  if (Array.isArray(value)) return value.map(modelJson)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, it]) => it !== null)
      .map(([name, it]) => [name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`), modelJson(it)]),
  )
}
