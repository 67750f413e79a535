/** A piece of XML: a tag that opens or closes, or text between tags. */
export type Piece =
  | { readonly open: string; readonly attributes: Readonly<Record<string, string>>; readonly isEmpty: boolean }
  | { readonly close: string }
  | { readonly text: string }

const pieces =
  /<!--[\s\S]*?-->|<!\[CDATA\[([\s\S]*?)\]\]>|<[?!](?:"[^"]*"|[^>])*>|<(\/?)([\w:.-]+)((?:"[^"]*"|'[^']*'|[^>"'])*)>|([^<]+)/g
const attribute = /([\w:.-]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g

/** Reads the XML of a book piece by piece. Names lose their prefix: "dc:title" is "title", "epub:type" is "type". */
export function* readMarkup(xml: string): Generator<Piece> {
  for (const [, data, slash, name, rest = '', text] of xml.matchAll(pieces)) {
    if (text !== undefined) yield { text: decode(text) }
    else if (data !== undefined) yield { text: data }
    else if (name && slash) yield { close: localName(name) }
    else if (name) {
      const attributes = Object.fromEntries(
        [...rest.matchAll(attribute)].map(([, key, value, other]) => [localName(key!), decode(value ?? other ?? '')]),
      )
      yield { open: localName(name), attributes, isEmpty: rest.endsWith('/') || alwaysEmpty.includes(localName(name)) }
    }
  }
}

const alwaysEmpty = ['img', 'br', 'hr', 'meta', 'link', 'input', 'col', 'wbr']

const localName = (name: string) => name.replace(/^.*:/, '').toLowerCase()

const entities: Readonly<Record<string, string>> = {
  ...{ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: '\u00a0', shy: '\u00ad' },
  ...{ mdash: '—', ndash: '–', hellip: '…', lsquo: '‘', rsquo: '’', ldquo: '“', rdquo: '”', copy: '©' },
}

const decode = (text: string) =>
  text.replace(/&(?:#(\d+)|#x([0-9a-f]+)|(\w+));/gi, (whole, decimal, hexadecimal, name) => {
    const code = decimal ? Number(decimal) : hexadecimal ? Number.parseInt(hexadecimal, 16) : null
    if (code !== null) return code <= 0x10ffff ? String.fromCodePoint(code) : ''
    return entities[name] ?? whole
  })
