import type { Context } from 'hono'
import { isDisliked, isLiked, noTaste } from './areas/taste'
import { contentLocale, isSameLanguage } from './editions'
import { chancesOf } from './library/ids'
import { works } from './library/library'
import { isKnown, receptionOf } from './library/reception'
import type { Access, Work } from './library/work'
import { accountOf } from './request'
import type { State } from './state'

/** What may be shown to somebody who has not asked for it. */
export const shownWorks = (): readonly Work[] =>
  works().filter(({ access, chapters }) => access !== 'withdrawn' && chapters().length > 0)

const openForAll: readonly Access[] = ['free', 'public_domain', 'free_window']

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
        // Who looks around should find something to read on in first, and no closed chapter.
        const isOpen = openForAll.includes(work.access) && work.chapters().length > 1 ? 0.4 : 0
        const language = isSameLanguage(work.language, wanted) ? 0.5 : 0
        const renown = Math.log10(1 + receptionOf(work).readers) / 20
        return [work, fits + isNew + isOpen + language + renown + 0.6 * chancesOf(`${taste}${work.name}`)()] as const
      }),
  )
  return [...weights.keys()].sort((a, b) => weights.get(b)! - weights.get(a)!)
}
