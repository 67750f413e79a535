// For tests: a small book with all that a real one may have.

import { crc32 } from 'node:zlib'

/** An archive whose files are not packed. */
function zip(files: Readonly<Record<string, string | Uint8Array>>): Buffer {
  const [bodies, list]: [Buffer[], Buffer[]] = [[], []]
  let at = 0
  for (const [path, content] of Object.entries(files)) {
    const [name, data] = [Buffer.from(path), Buffer.from(content)]
    const facts = Buffer.alloc(26)
    facts.writeUInt16LE(20, 0)
    facts.writeUInt32LE(crc32(data), 10)
    facts.writeUInt32LE(data.length, 14)
    facts.writeUInt32LE(data.length, 18)
    facts.writeUInt16LE(name.length, 22)
    const place = Buffer.alloc(14)
    place.writeUInt32LE(at, 10)
    bodies.push(Buffer.from('PK\x03\x04', 'latin1'), facts, name, data)
    list.push(Buffer.from('PK\x01\x02\x14\x00', 'latin1'), facts, place, name)
    at += 30 + name.length + data.length
  }
  const [body, directory, end] = [Buffer.concat(bodies), Buffer.concat(list), Buffer.alloc(18)]
  end.writeUInt16LE(Object.keys(files).length, 4)
  end.writeUInt16LE(Object.keys(files).length, 6)
  end.writeUInt32LE(directory.length, 8)
  end.writeUInt32LE(body.length, 12)
  return Buffer.concat([body, directory, Buffer.from('PK\x05\x06', 'latin1'), end])
}

/** A grey dot. */
export const dot = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNoAAAAggCBd81ytgAAAABJRU5ErkJggg==',
  'base64',
)

const page = (body: string) => `<?xml version="1.0"?><html><head><title>-</title></head><body>${body}</body></html>`

export const testEpub = (title = 'The Lighthouse', language = 'en'): Buffer =>
  zip({
    mimetype: 'application/epub+zip',
    'META-INF/container.xml': '<container><rootfiles><rootfile full-path="OPS/book.opf"/></rootfiles></container>',
    'OPS/book.opf': `<package><metadata><dc:title>${title}</dc:title><dc:creator>Mara &amp; Finn</dc:creator>
      <dc:language>${language}</dc:language></metadata><manifest>
      <item id="nav" href="nav.xhtml" properties="nav"/><item id="cover" href="cover.png" properties="cover-image"/>
      <item id="one" href="text/one.xhtml"/><item id="two" href="text/two%20b%.xhtml"/></manifest>
      <spine><itemref idref="one"/><itemref idref="two"/></spine></package>`,
    'OPS/nav.xhtml': page(
      '<nav><a href="text/one.xhtml">Of  lamps</a><a href="text/two%20b%.xhtml#x">Of boats</a></nav>',
    ),
    'OPS/cover.png': dot,
    'OPS/text/one.xhtml': page(`<h1>Lamps</h1><p>The lamp
      burns<a epub:type="noteref" href="#n1"><sup>1</sup></a> all night.</p><p><img src="../cover.png" alt="A lamp"/></p>
      <aside epub:type="footnote" id="n1"><p>With <i>oil</i>. <a role="doc-backlink" href="#">back</a></p></aside>`),
    'OPS/text/two b%.xhtml': page('<h1>Boats</h1><p>Boats come.</p><p>Boats go.</p>'),
  })
