import { findExisting, service } from './registry'

/** The events that may be sent, each with what it may tell. `BehaviorSchemas` declares itself here. */
// biome-ignore lint/suspicious/noEmptyInterface: filled in there.
export interface BehaviorEvents {}

type EventName = keyof BehaviorEvents

export interface BehaviorPlace {
  readonly screen?: string
  readonly workId?: string
  readonly chapterId?: string
  readonly collectionId?: string
}

export interface BehaviorContext<Name extends EventName = EventName> extends BehaviorPlace {
  readonly properties?: BehaviorEvents[Name]
}

export interface BehaviorTracker {
  track<Name extends EventName>(event: Name, context: BehaviorContext<Name>): void
  /** Whether anything is recorded: what was chosen on this device, else yes for accounts and no for guests. */
  readonly collectionEnabled: boolean
  setCollectionEnabled(enabled: boolean): void
}

export const behaviorTracker = service<BehaviorTracker>('BehaviorTracker', () => {
  throw new Error('Start-up provides the behaviour tracker')
})

type CardTarget = BehaviorEvents['card_click']['target_type']

export interface CardClick {
  readonly position?: number
  readonly targetKey?: string
  readonly workId?: string
  readonly collectionId?: string
}

/** Where all code reports what the reader does. Does nothing while no tracker runs. */
export const Behavior = {
  track<Name extends EventName>(event: Name, context: BehaviorContext<Name> = {}): void {
    findExisting(behaviorTracker)?.track(event, context)
  },

  cardClick(
    surface: string,
    targetType: CardTarget,
    { position, targetKey, workId, collectionId }: CardClick = {},
  ): void {
    const properties = { surface, target_type: targetType, position, target_key: targetKey }
    Behavior.track('card_click', { properties, workId, collectionId })
  },
}
