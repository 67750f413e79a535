import type { Context } from 'hono'
import type { Account } from '../accounts'
import type { Area } from '../area'
import { once } from '../library/files'
import { workOf } from '../library/library'
import { labelled, taxonomy } from '../library/taxonomy'
import type { Work } from '../library/work'
import { Refusal } from '../refusal'
import { bodyOf, requiredAccount } from '../request'
import { worded } from '../words'
import { privacyAnswer } from './privacy'
import { requiredWork } from './works'

/** What a reader has told of their taste. */
export interface Taste {
  /** Counts the changes. */
  readonly revision: number
  /** Keys of `interests`. */
  readonly likes: readonly string[]
  readonly dislikes: readonly string[]
  /** The key of the last change, so that the same request counts once. */
  readonly choiceKey: string | null
  readonly muted: readonly string[]
  readonly dismissedWorks: readonly string[]
  readonly dismissedCollections: readonly string[]
}

export const noTaste: Taste = {
  revision: 0,
  likes: [],
  dislikes: [],
  choiceKey: null,
  muted: [],
  dismissedWorks: [],
  dismissedCollections: [],
}

const mostInterests = 8

/**
 * What a reader may like: categories, and closer words of the content. Several words are in both, so that those of the
 * content carry the name of their axis.
 */
const interests = once(() => {
  const { categories, content } = taxonomy()
  return { categories, content: Object.fromEntries(Object.entries(content).map(([key, it]) => [`content.${key}`, it])) }
})

/** Whether a work is of a kind that the reader has said they like, or don't. */
const isAmong = (keys: readonly string[], { genres, tags }: Work): boolean =>
  [...genres, ...tags.content.map((key) => `content.${key}`)].some((key) => keys.includes(key))
export const isLiked = ({ likes }: Taste, work: Work): boolean => isAmong(likes, work)
export const isDisliked = ({ dislikes }: Taste, work: Work): boolean => isAmong(dislikes, work)

export const tasteArea: Area = (app, state) => {
  const change = (account: Account, changes: Partial<Taste>) =>
    state.tastes.set(account, { ...state.tastes.of(account), ...changes })

  function profile(c: Context, account: Account) {
    const { likes, dislikes, muted, revision } = state.tastes.of(account)
    const names = { ...interests().categories, ...interests().content }
    const read = state.readings.of(account).flatMap(({ workId }) => workOf(workId)?.genres ?? [])
    const named = (keys: readonly string[]) => labelled(c, names, [...new Set(keys)])
    const { personalized_recommendation_enabled, personalized_recommendation_blocked_reason } = privacyAnswer(
      state,
      account,
    )
    return {
      personalization_enabled: personalized_recommendation_enabled,
      personalization_blocked_reason: personalized_recommendation_blocked_reason,
      classification_available: false,
      preference_revision: revision,
      explicit_preferences: [
        ...named(likes).map((tag) => ({ ...tag, action: 'like' })),
        ...named(dislikes).map((tag) => ({ ...tag, action: 'dislike' })),
      ],
      inferred_tags: named(read).map((tag) => ({ ...tag, muted: muted.includes(tag.key) })),
      muted_tags: named(muted),
    }
  }

  app.get('/api/v1/reader/recommendation-profile', (c) => c.json(profile(c, requiredAccount(c, state))))

  app.put('/api/v1/reader/classification-preferences', async (c) => {
    const account = requiredAccount(c, state)
    const choiceKey = c.req.header('idempotency-key')
    if (!choiceKey) throw new Refusal(400, 'field_required', { field: 'idempotency-key' })
    const { action, key, expected_revision } = await bodyOf(c)
    const { categories, content } = interests()
    const isKnown = typeof key === 'string' && (key in categories || key in content)
    if (!isKnown || !['like', 'dislike', 'clear'].includes(String(action))) throw new Refusal(400, 'invalid_value')
    const former = state.tastes.of(account)
    if (former.choiceKey !== choiceKey) {
      if (expected_revision !== former.revision) throw new Refusal(409, 'conflict')
      const others = (keys: readonly string[]) => keys.filter((it) => it !== key)
      change(account, {
        likes: action === 'like' ? [...others(former.likes), key] : others(former.likes),
        dislikes: action === 'dislike' ? [...others(former.dislikes), key] : others(former.dislikes),
        revision: former.revision + 1,
        choiceKey,
      })
    }
    const { likes, dislikes, revision } = state.tastes.of(account)
    const preferences = Object.fromEntries([
      ...likes.map((it) => [it, 'like']),
      ...dislikes.map((it) => [it, 'dislike']),
    ])
    return c.json({ revision, preferences })
  })

  app.on(['PUT', 'DELETE'], '/api/v1/reader/recommendation-profile/muted-tags/:key', (c) => {
    const account = requiredAccount(c, state)
    const key = c.req.param('key')
    if (!(key in taxonomy().categories)) throw new Refusal(400, 'recommendation_tag_invalid')
    const others = state.tastes.of(account).muted.filter((it) => it !== key)
    change(account, { muted: c.req.method === 'PUT' ? [...others, key] : others })
    return c.json(profile(c, account))
  })

  app.on(['PUT', 'DELETE'], '/api/v1/reader/dismissed-works/:id', (c) => {
    const account = requiredAccount(c, state)
    const { id } = requiredWork(c.req.param('id'))
    const others = state.tastes.of(account).dismissedWorks.filter((it) => it !== id)
    change(account, { dismissedWorks: c.req.method === 'PUT' ? [...others, id] : others })
    return c.body(null, 204)
  })

  app.on(['PUT', 'DELETE'], '/api/v1/reader/dismissed-collections/:id', (c) => {
    const account = requiredAccount(c, state)
    const id = c.req.param('id')
    const others = state.tastes.of(account).dismissedCollections.filter((it) => it !== id)
    change(account, { dismissedCollections: c.req.method === 'PUT' ? [...others, id] : others })
    return c.body(null, 204)
  })

  app.get('/api/v1/reader/onboarding/interests', (c) => {
    const { revision: preference_revision } = state.tastes.of(requiredAccount(c, state))
    const { categories, content } = interests()
    const groups = [
      {
        group_key: 'categories',
        label: worded(c, ['想读什么', 'Kinds of books']),
        names: categories,
        collapsed: false,
      },
      { group_key: 'content', label: worded(c, ['再细一点', 'More closely']), names: content, collapsed: true },
    ]
    return c.json({
      max_selections: mostInterests,
      notice: worded(c, ['随时可以在“我的”里修改', 'You can change this at any time']),
      groups: groups.map(({ names, ...group }) => ({
        ...group,
        options: labelled(c, names, Object.keys(names)),
      })),
      state: { preference_revision },
    })
  })

  app.put('/api/v1/reader/onboarding/interests', async (c) => {
    const account = requiredAccount(c, state)
    const choiceKey = c.req.header('idempotency-key')
    if (!choiceKey) throw new Refusal(400, 'field_required', { field: 'idempotency-key' })
    const { action, keys, expected_revision } = await bodyOf(c)
    const { categories, content } = interests()
    const isChoice = Array.isArray(keys) && keys.every((key) => key in categories || key in content)
    if (!isChoice || action !== 'complete') throw new Refusal(400, 'onboarding_request_invalid')
    if (keys.length > mostInterests) throw new Refusal(400, 'onboarding_preference_limit_exceeded')
    const former = state.tastes.of(account)
    if (former.choiceKey === choiceKey) return c.json({ state: { preference_revision: former.revision } })
    if (expected_revision !== former.revision) throw new Refusal(409, 'onboarding_revision_conflict')
    const revision = former.revision + 1
    change(account, { likes: keys, revision, choiceKey })
    return c.json({ state: { preference_revision: revision } })
  })
}
