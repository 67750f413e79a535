const typeName = /^[A-Za-z_$][\w$]*(<[\w$<>?, ]*>)?\??$/

// A key word may end a longer name ("refreshToken") and a quote may close it ("password":); a quoted value is taken
// whole, and the scheme of an authorization goes with its value.
const namedSecret =
  /\b(\w*(?:token|password|passwd|secret|authorization|cookie))\b["']?\s*[=:]\s*(?:"(?:\\.|[^"\\])*"?|'(?:\\.|[^'\\])*'?|(?:Basic|Digest)\s+\S+|\S+)/gi

// Each pattern may start a run of letters only at its beginning, and ends at the next opening mark: a text of 100,000
// characters would otherwise be read anew from each of them, for seconds.
const rules: readonly [RegExp, string | ((match: string, ...groups: (string | undefined)[]) => string)][] = [
  [/(?<![\w-])[\w-]+(?:\.[\w-]+){2,}/g, (match) => (match.includes('eyJ') ? '<token>' : match)],
  [/\bBearer\s+\S+/gi, 'Bearer <token>'],
  [namedSecret, '$1=<redacted>'],
  [/(?<![\w.+-])[\w.+-]+@[\w-]+(\.[\w-]+)+/g, '<email>'],
  [/\?[\w%.-]+=[^\s"'<>]*/g, '?<query>'],
  [/(?<![\w-])(?=[A-Za-z_-]*\d)[\w-]{24,}/g, '<token>'],
  [
    /"([^"]*)"|'([^']*)'|“([^“”]*)”|「([^「」]*)」/g,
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
