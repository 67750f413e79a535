import { dataOf, namesIn, once } from './files'
import { chancesOf, idOf } from './ids'
import { workOf } from './library'
import { photoOf } from './media'
import { personOf } from './people'
import { daysAgo } from './times'

/** What the file of an essay says. */
interface EssayFile {
  readonly title?: string
  readonly by: string
  readonly days_ago: number
  readonly topics: readonly string[]
  /** Paragraphs; `[leeks]` alone in a line shows the cover of that work, `[orchard]` that picture of `pictures/`. */
  readonly text: string
}

export type Block =
  { readonly type: 'text'; readonly text: string } | { readonly type: 'image'; readonly imageId: string }

export interface Essay {
  readonly id: string
  readonly userId: string
  readonly title: string | null
  readonly blocks: readonly Block[]
  readonly topics: readonly string[]
  readonly status: 'visible' | 'pending' | 'rejected'
  readonly createdAt: string
  readonly editedAt: string | null
  /** Likes and favorites of readers whom nobody knows by name. */
  readonly likes: number
  readonly favorites: number
}

function blocksOf(text: string): readonly Block[] {
  const parts = text.trim().split(/\n\s*\n/)
  return parts.flatMap((part): readonly Block[] => {
    const name = /^\[([a-z0-9-]+)\]$/.exec(part.trim())?.[1]
    if (!name) return [{ type: 'text', text: part.trim() }]
    const imageId = workOf(name)?.id ?? photoOf(name)
    return imageId ? [{ type: 'image', imageId }] : []
  })
}

/** The newest first. */
export const firstEssays = once((): readonly Essay[] =>
  namesIn('essays')
    .flatMap((file): readonly Essay[] => {
      const essay = file.endsWith('.yaml') ? dataOf<EssayFile>('essays', file) : null
      const writer = essay && personOf(essay.by)
      if (!writer) return []
      const chance = chancesOf(`essay-${file}`)
      const likes = Math.round(400 * chance() ** 2)
      return [
        {
          id: idOf('essay', file),
          userId: writer.id,
          title: essay.title ?? null,
          blocks: blocksOf(essay.text),
          topics: essay.topics,
          status: 'visible',
          createdAt: daysAgo(essay.days_ago),
          editedAt: null,
          likes,
          favorites: Math.round(likes * 0.3 * chance()),
        },
      ]
    })
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt)),
)
