import { worksOf } from './authors'
import { chancesOf, idOf, pick } from './ids'
import { workOf } from './library'
import { people } from './people'
import { daysAgo } from './times'

/** Something that a reader is told of. What it says is put into words when it is asked for. */
export interface Notice {
  readonly id: string
  readonly type: 'update' | 'booklist' | 'comment' | 'like' | 'follow' | 'system'
  readonly actorId: string | null
  readonly workId: string | null
  readonly createdAt: string
  readonly readAt: string | null
}

const kinds = ['like', 'comment', 'update', 'like', 'follow', 'like', 'update', 'system'] as const

/** What has happened around a reader's shelf and works, the newest first. */
export function madeNotices(
  userId: string,
  shelf: readonly string[],
  count: number,
  unread: number,
): readonly Notice[] {
  const chance = chancesOf(`notices-${userId}`)
  const around = [...worksOf(userId).map(({ id }) => id), ...shelf].filter((id) => workOf(id))
  const others = people().filter(({ id }) => id !== userId)
  let age = 0.02
  return Array.from({ length: count }, (_, index) => {
    const type = kinds[index % kinds.length]!
    age += 0.02 + 0.5 * chance()
    const hasActor = type === 'like' || type === 'comment' || type === 'follow'
    return {
      id: idOf('notice', `${userId}/${index}`),
      type,
      actorId: hasActor ? pick(others, chance).id : null,
      workId: type === 'follow' || type === 'system' || around.length === 0 ? null : pick(around, chance),
      createdAt: daysAgo(age),
      readAt: index < unread ? null : daysAgo(age * 0.9),
    }
  })
}
