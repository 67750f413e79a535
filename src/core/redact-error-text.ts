const typeName = /^[A-Za-z_$][\w$]*(<[\w$<>?, ]*>)?\??$/

// A key word may end a longer name ("refreshToken") and a quote may close it ("password":); a quoted value is taken
// whole, and the scheme of an authorization goes with its value.
const namedSecret =
  /\b(\w*(?:token|password|passwd|secret|authorization|cookie))\b["']?\s*[=:]\s*(?:"(?:\\.|[^"\\])*"?|'(?:\\.|[^'\\])*'?|(?:Basic|Digest)\s+\S+|\S+)/gi

const rules: readonly [RegExp, string | ((match: string, ...groups: (string | undefined)[]) => string)][] = [
  [/eyJ[\w-]+\.[\w-]+\.[\w-]+/g, '<token>'],
  [/\bBearer\s+\S+/gi, 'Bearer <token>'],
  [namedSecret, '$1=<redacted>'],
  [/[\w.+-]+@[\w-]+(\.[\w-]+)+/g, '<email>'],
  [/\?[\w%.-]+=[^\s"'<>]*/g, '?<query>'],
  [/\b(?=[A-Za-z_-]*\d)[A-Za-z0-9_-]{24,}\b/g, '<token>'],
  [
    /"([^"]*)"|'([^']*)'|“([^”]*)”|「([^」]*)」/g,
    (match, ...groups) =>
      typeName.test(groups.slice(0, 4).find((text) => text !== undefined) ?? '') ? match : '"<text>"',
  ],
]

/** The first line of an error's text without credentials, addresses and quoted content, for the developer log. */
export function redactErrorText(text: string): string {
  const firstLine = text.trimStart().split('\n', 1)[0]!.trimEnd()
  const redacted = rules.reduce((line, [pattern, by]) => line.replace(pattern, by as string), firstLine)
  return redacted.length > 200 ? `${redacted.slice(0, 200)}…` : redacted
}
