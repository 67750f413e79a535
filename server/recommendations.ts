import type { Context } from 'hono'
import { isOpenForAll } from './access'
import { isDisliked, isLiked, noTaste } from './areas/taste'
import { contentLocale, editionOf, isSameLanguage } from './editions'
import { chancesOf } from './library/ids'
import { works } from './library/library'
import { isKnown, receptionOf } from './library/reception'
import type { Access, Work } from './library/work'
import { accountOf } from './request'
import type { State } from './state'

/** What may be shown to somebody who has not asked for it. */
export const shownWorks = (): readonly Work[] =>
  works().filter(({ access, chapters }) => access !== 'withdrawn' && chapters().length > 0)

const forSale: readonly Access[] = ['coins_chapter', 'coins_work']

/** Who looks around should find something to read on in first, and last what ends at a closed door. */
function wayOnIn(work: Work): number {
  if (isOpenForAll(work)) return work.chapters().length > 1 ? 0.6 : 0
  return forSale.includes(work.access) ? 0 : -0.4
}

/** Works in the reader's language please most, then those that are translated into it. */
function languageFits(work: Work, wanted: string): number {
  if (isSameLanguage(work.language, wanted)) return 0.9
  const { locale, projection } = editionOf(work, wanted)
  if (projection !== 'ready') return -0.4
  return isSameLanguage(locale, wanted) ? 0.7 : 0
}

/** Works in the order in which they may please the reader: their language, their genres, and a little luck. */
export function recommendedWorks(c: Context, state: State, taste = ''): readonly Work[] {
  const account = accountOf(c, state)
  const known = account ? [...state.shelves.of(account), ...state.readings.of(account).map((it) => it.workId)] : []
  const liked = new Set(shownWorks().flatMap(({ id, genres }) => (known.includes(id) ? genres : [])))
  const wanted = contentLocale(c, state) ?? 'zh-Hans'
  const told = account ? state.tastes.of(account) : noTaste
  const weights = new Map(
    shownWorks()
      .filter((work) => isKnown(work) && !told.dismissedWorks.includes(work.id))
      .map((work) => {
        const fits =
          (isLiked(told, work) ? 0.5 : 0) -
          (isDisliked(told, work) ? 0.8 : 0) +
          (work.genres.some((genre) => liked.has(genre)) ? 0.15 : 0)
        const isNew = known.includes(work.id) ? 0 : 0.4
        const renown = Math.log10(1 + receptionOf(work).readers) / 20
        return [
          work,
          fits +
            isNew +
            wayOnIn(work) +
            languageFits(work, wanted) +
            renown +
            0.6 * chancesOf(`${taste}${work.name}`)(),
        ] as const
      }),
  )
  return [...weights.keys()].sort((a, b) => weights.get(b)! - weights.get(a)!)
}
