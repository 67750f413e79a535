import { posix } from 'node:path'
import querystring from 'node:querystring'
import type { BookOfFile, ChapterOfFile, Picture } from './book-file'
import { readMarkup } from './markup'
import { readPage } from './read-page'
import { readPicture } from './read-picture'
import { UnreadableFile } from './unreadable-file'
import { readZip } from './zip'

interface Item {
  readonly path: string
  readonly properties: string
}

interface Package {
  readonly texts: Readonly<Record<string, string>>
  readonly items: ReadonlyMap<string, Item>
  /** Ids of the pages in reading order. */
  readonly spine: readonly string[]
  readonly coverId: string | null
}

/** An EPUB: its pages in their order, with the titles that its table of contents gives them. */
export function readEpub(file: Buffer): BookOfFile {
  const files = readZip(file)
  const container = files?.get('META-INF/container.xml')
  if (!files || !container) throw new UnreadableFile('epub_invalid')
  // Fonts may be scrambled in any book; a text that is can't be read by anybody else.
  const encryption = files.get('META-INF/encryption.xml')?.().toString('utf8') ?? ''
  if (/\.x?html/i.test(encryption)) throw new UnreadableFile('epub_drm_unsupported')

  const textAt = (path: string) => files.get(path)?.().toString('utf8') ?? ''
  const packagePath = attributesOf(container().toString('utf8'), 'rootfile')[0]?.['full-path'] ?? ''
  const { texts, items, spine, coverId } = readPackage(textAt(packagePath), posix.dirname(packagePath))

  const pictures = new Map<string, Picture | null>()
  const pictureAt = (path: string): Picture | null => {
    if (!pictures.has(path)) pictures.set(path, readPicture(files.get(path)?.()))
    return pictures.get(path) ?? null
  }
  // Comics may name their pictures as pages.
  const pageAt = (path: string) =>
    !/\.(x?html?|svg|xml)$/i.test(path) && pictureAt(path)
      ? `<img src="${encodeURIComponent(posix.basename(path))}"/>`
      : textAt(path)
  const titles = titlesIn(items, textAt)
  // Some books name a page again for each of its sections.
  const pages = [...new Map(spine.flatMap((id) => items.get(id) ?? []).map((item) => [item.path, item])).values()].map(
    (item) => ({ ...item, page: readPage(item.path, pageAt(item.path), pictureAt) }),
  )
  const notes = new Map(pages.flatMap(({ page }) => [...page.notes]))
  const chapters = pages.flatMap(({ path, properties, page }): readonly ChapterOfFile[] => {
    if (page.paragraphs.length === 0) return []
    return [
      {
        title: titles.get(path) ?? page.title,
        body: page.paragraphs.join('\n\n'),
        footnotes: page.calls.flatMap(({ target, ...call }) => {
          const body = notes.get(target)
          return body ? [{ ...call, body }] : []
        }),
        isBoilerplate: page.isBoilerplate || properties.includes('nav') || isOfMakers(path),
      },
    ]
  })
  if (chapters.length === 0) throw new UnreadableFile('import_no_chapters')
  const cover = [...items].find(([id, { properties }]) => properties.includes('cover-image') || id === coverId)?.[1]
  return {
    title: texts.title ?? '',
    author: texts.creator ?? '',
    locale: texts.language ?? '',
    chapters,
    isCut: false,
    cover: cover ? pictureAt(cover.path) : null,
    pictures: [...pictures.values()].filter((picture) => picture !== null),
  }
}

const isOfMakers = (path: string) => /^(cover|title-?page|toc|nav|copyright)\b/i.test(posix.basename(path))

const attributesOf = (xml: string, name: string) =>
  [...readMarkup(xml)].flatMap((piece) => ('open' in piece && piece.open === name ? [piece.attributes] : []))

function readPackage(xml: string, folder: string): Package {
  const texts: Record<string, string> = {}
  let field = ''
  for (const piece of readMarkup(xml)) {
    if ('open' in piece) field = piece.open
    else if ('close' in piece) field = ''
    // The first of several titles is the main one.
    else if (['title', 'creator', 'language'].includes(field)) texts[field] ??= piece.text.trim()
  }
  return {
    texts,
    items: new Map(
      attributesOf(xml, 'item').map(({ id = '', href = '', properties = '' }) => [
        id,
        { path: pathFrom(folder, href), properties },
      ]),
    ),
    spine: attributesOf(xml, 'itemref').map(({ idref = '' }) => idref),
    coverId: attributesOf(xml, 'meta').find(({ name }) => name === 'cover')?.content ?? null,
  }
}

const pathFrom = (folder: string, href: string): string =>
  posix.join(folder, querystring.unescape(href.replace(/#.*$/, '')))

/** What the table of contents calls each page: in newer books a page itself, in older ones a file of its own. */
function titlesIn(items: ReadonlyMap<string, Item>, textAt: (path: string) => string): ReadonlyMap<string, string> {
  const contents = [...items.values()].find(
    ({ properties, path }) => properties.includes('nav') || path.endsWith('.ncx'),
  )
  const titles = new Map<string, string>()
  if (!contents) return titles
  const name = (path: string, title: string) => title && !titles.has(path) && titles.set(path, title)
  let [target, label] = ['', '']
  for (const piece of readMarkup(textAt(contents.path))) {
    if ('text' in piece) label += piece.text
    else if ('open' in piece) {
      if (piece.open === 'a' || piece.open === 'navlabel') label = ''
      if (piece.open === 'a') target = piece.attributes.href ?? ''
      if (piece.open === 'content')
        name(pathFrom(posix.dirname(contents.path), piece.attributes.src ?? ''), tidy(label))
    } else if (piece.close === 'a' && target) name(pathFrom(posix.dirname(contents.path), target), tidy(label))
  }
  return titles
}

const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()
