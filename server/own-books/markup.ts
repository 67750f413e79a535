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

/** The named characters of older books: these from 160 on, then some from elsewhere. */
const latin =
  'nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr deg plusmn sup2 sup3 acute micro para ' +
  'middot cedil sup1 ordm raquo frac14 frac12 frac34 iquest Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave ' +
  'Eacute Ecirc Euml Igrave Iacute Icirc Iuml ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave Uacute Ucirc ' +
  'Uuml Yacute THORN szlig agrave aacute acirc atilde auml aring aelig ccedil egrave eacute ecirc euml igrave iacute icirc ' +
  'iuml eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc uuml yacute thorn yuml'
const entities: Readonly<Record<string, string>> = {
  ...Object.fromEntries(latin.split(' ').map((name, place) => [name, String.fromCharCode(160 + place)])),
  ...{ amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", euro: '€', bull: '•', dagger: '†', oelig: 'œ', OElig: 'Œ' },
  ...{ mdash: '—', ndash: '–', hellip: '…', lsquo: '‘', rsquo: '’', ldquo: '“', rdquo: '”', sbquo: '‚', bdquo: '„' },
}

const decode = (text: string) =>
  text.replace(/&(?:#(\d+)|#x([0-9a-f]+)|(\w+));/gi, (whole, decimal, hexadecimal, name) => {
    const code = decimal ? Number(decimal) : hexadecimal ? Number.parseInt(hexadecimal, 16) : null
    if (code !== null) return code <= 0x10ffff ? String.fromCodePoint(code) : ''
    return entities[name] ?? whole
  })
