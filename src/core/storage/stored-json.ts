/** What a stored text says, or `undefined` for none and for what is no JSON: damaged values read as absent ones. */
export function parseStoredJson(text: string | null): unknown {
  try {
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}
