/*
 * Turns an event name and a loosely typed context into the JSON object to be sent, or into null.
 * One table gives for each event name its property normalizers and the place ids it cannot do
 * without. build() looks the name up there, checks the ids, then runs the normalizers over the
 * offered properties. The types of the same table are merged into BehaviorEvents, so a changed
 * entry alters both the run-time check and what callers may write. No state is kept between calls.
 */
import type { BehaviorPlace } from '../../core/behavior'
import type { Json } from '../../core/json'

type Value = string | number | boolean

/** What one property of an event may hold. Whatever else is offered under its name is left out. */
interface BehaviorProperty<T extends Value = Value> {
  /**
   * Null means refused. As false and 0 are good values, results have to be compared with null and
   * not tested for truthiness.
   */
  readonly normalize: (value: unknown) => T | null
  /** Without it the event says nothing. */
  readonly isRequired: boolean
}

const property = <T extends Value>(normalize: BehaviorProperty<T>['normalize']): BehaviorProperty<T> => ({
  normalize,
  isRequired: false,
})

/**
 * Patterns given here must go without the g and y flags, because test() would then carry lastIndex
 * over from one call to the next.
 */
const matching = (pattern: RegExp) =>
  property((value) => (typeof value === 'string' && pattern.test(value) ? value : null))

/**
 * Makes a new object, so that shared ones such as flag and identifier stay optional in the other
 * events.
 */
const required = <T extends Value>({ normalize }: BehaviorProperty<T>): BehaviorProperty<T> => ({
  normalize,
  isRequired: true,
})

const identifierPattern = /^[A-Za-z0-9_.:/-]{1,64}$/
const identifier = matching(identifierPattern)

const color = matching(/^[A-Za-z0-9_#-]{1,16}$/)

const flag = property((value) => (typeof value === 'boolean' ? value : null))

/** Cut by characters, never through the middle of one. */
const text = (longest: number) =>
  property((value) => (typeof value === 'string' && [...value.trim()].slice(0, longest).join('')) || null)

/**
 * The type parameter keeps the literal words, so callers get a union of them instead of string.
 */
const oneOf = <Word extends string>(...words: readonly Word[]) =>
  property((value) => words.find((word) => word === value) ?? null)

/**
 * Both bounds are allowed: integer(1, 5) takes 1 and 5 but turns 6 into null. The string '4' is
 * refused as well, since Number.isInteger does not convert.
 */
const integer = (least: number, most: number) =>
  property((value) =>
    Number.isInteger(value) && Number(value) >= least && Number(value) <= most ? Number(value) : null,
  )

type Properties = Readonly<Record<string, BehaviorProperty>>
/**
 * These names must match the keys of the object that build() checks them against.
 */
type Need = 'screen' | 'work_id' | 'chapter_id' | 'collection_id'

interface BehaviorEventSchema<P extends Properties = Properties> {
  readonly properties: P
  readonly needs: readonly Need[]
}

const event = <P extends Properties>(properties: P, ...needs: readonly Need[]): BehaviorEventSchema<P> => ({
  properties,
  needs,
})

/**
 * In milliseconds. A longer duration is left out, not cut down to the limit.
 */
const day = 86_400_000
const many = integer(0, 100_000)

/** The events that the server takes, with all that they may tell. Nothing else leaves the device. */
const schemas = {
  app_open: event({ cold_start: flag, launch_source: oneOf('icon', 'notification', 'deep_link', 'widget', 'other') }),
  app_background: event({ foreground_ms: integer(0, day) }),
  screen_view: event({ referrer: identifier, tab: identifier }, 'screen'),
  search_submit: event({
    q: required(text(100)),
    scope: oneOf('all', 'works', 'collections', 'authors'),
    source: oneOf('typed', 'suggestion', 'history', 'hot', 'other'),
    result_count: many,
  }),
  search_result_click: event({
    position: required(integer(0, 1000)),
    result_type: required(oneOf('work', 'collection', 'author', 'other')),
    q: text(100),
  }),
  card_click: event({
    surface: required(identifier),
    target_type: required(oneOf('work', 'collection', 'category', 'ranking', 'banner', 'link', 'other')),
    position: integer(0, 1000),
    target_key: identifier,
  }),
  filter_apply: event({ surface: required(identifier), filter_key: required(identifier), filter_value: identifier }),
  work_detail_view: event({ source: identifier }, 'work_id'),
  shelf_add: event({ source: identifier }, 'work_id'),
  shelf_remove: event({ source: identifier }, 'work_id'),
  read_start: event({ source: identifier, resume: flag, chapter_no: many }, 'work_id'),
  chapter_complete: event(
    { chapter_no: many, active_ms: integer(0, day), mode: oneOf('paged', 'scroll') },
    'work_id',
    'chapter_id',
  ),
  reading_locale_switch: event({
    to_locale: required(identifier),
    from_locale: identifier,
    scope: oneOf('work', 'global'),
  }),
  translation_choose: event(
    { choice: required(oneOf('source', 'translation', 'candidate')), candidate_index: integer(0, 50) },
    'work_id',
    'chapter_id',
  ),
  share: event({
    target_type: required(oneOf('work', 'chapter', 'collection', 'highlight', 'app', 'other')),
    channel: identifier,
  }),
  collection_view: event({ source: identifier }, 'collection_id'),
  collection_subscribe: event({ subscribed: required(flag) }, 'collection_id'),
  ai_collection_generate_start: event({ prompt_chars: integer(0, 10_000), regenerate: flag }),
  ai_collection_generate_result: event({
    status: required(oneOf('ready', 'ready_degraded', 'failed', 'expired', 'cancelled')),
    item_count: integer(0, 500),
    wait_ms: integer(0, 3_600_000),
  }),
  ai_collection_save: event({ item_count: integer(0, 500) }),
  highlight_create: event({ has_note: flag, color, chars: many }, 'work_id', 'chapter_id'),
  highlight_delete: event({ had_note: flag }, 'work_id'),
  comment_post: event({
    target_type: required(oneOf('work_review', 'chapter', 'paragraph', 'collection', 'reply', 'other')),
    chars: many,
  }),
  rating_submit: event({ score: required(integer(1, 5)) }, 'work_id'),
  notification_open: event({ notification_type: identifier, source: oneOf('push', 'inbox', 'other') }),
  error_shown: event({ code: required(identifier), http_status: integer(0, 599), surface: identifier }),
}

type Schemas = typeof schemas
/**
 * Even required properties are optional here, because isRequired is a plain boolean that the type
 * cannot tell apart; build() enforces it at run time.
 */
type Told<P extends Properties> = {
  readonly [Name in keyof P]?: P[Name] extends BehaviorProperty<infer T> ? T | undefined : never
}
type Events = { readonly [Name in keyof Schemas]: Told<Schemas[Name]['properties']> }

/**
 * Declaration merging fills the interface in the core module, which therefore need not import this
 * one.
 */
declare module '../../core/behavior' {
  interface BehaviorEvents extends Events {}
}

/** What is to be told, before anybody has looked at it. */
export interface UncheckedContext extends BehaviorPlace {
  readonly properties?: Readonly<Record<string, unknown>>
}

const uuid = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i

const matched = (value: string | undefined, pattern: RegExp) => (value && pattern.test(value) ? value : undefined)

export const BehaviorSchemas = {
  /** The event as it is sent, or null when the server would not take it. */
  build(name: string, context: UncheckedContext, eventId: string, occurredAt: Date): Json | null {
    // A plain lookup would find inherited members for names such as 'toString'; hasOwn makes those
    // null.
    const schema: BehaviorEventSchema | null = Object.hasOwn(schemas, name) ? schemas[name as keyof Schemas] : null
    // A malformed id becomes undefined, which JSON.stringify later omits. It costs the event only
    // if the schema needs it.
    const about = {
      screen: matched(context.screen, identifierPattern),
      work_id: matched(context.workId, uuid),
      chapter_id: matched(context.chapterId, uuid),
      collection_id: matched(context.collectionId, uuid),
    }
    if (!schema || schema.needs.some((need) => about[need] === undefined)) return null
    const properties: Record<string, unknown> = {}
    // Walks the schema and not the offered properties, so an unlisted key is never read.
    for (const [key, { normalize, isRequired }] of Object.entries(schema.properties)) {
      const value = normalize(context.properties?.[key])
      // A score of 6 is null and required, so rating_submit is dropped whole; a refused optional
      // value is merely skipped.
      if (value !== null) properties[key] = value
      else if (isRequired) return null
    }
    const told = Object.keys(properties).length > 0 ? { properties } : {}
    return { event_id: eventId, name, occurred_at: occurredAt.toISOString(), ...about, ...told }
  },
}
