import { findExisting, service } from './registry'

export interface BehaviorContext {
  readonly properties?: Readonly<Record<string, unknown>>
  readonly screen?: string
  readonly workId?: string
  readonly chapterId?: string
  readonly collectionId?: string
}

export interface BehaviorTracker {
  track(event: string, context: BehaviorContext): void
  /** Whether anything is recorded: what was chosen on this device, else yes for accounts and no for guests. */
  readonly collectionEnabled: boolean
  setCollectionEnabled(enabled: boolean): void
}

export const behaviorTracker = service<BehaviorTracker>('BehaviorTracker', () => {
  throw new Error('Start-up provides the behaviour tracker')
})

export interface CardClick {
  readonly position?: number
  readonly targetKey?: string
  readonly workId?: string
  readonly collectionId?: string
}

/** Where all code reports what the reader does. Does nothing while no tracker runs. */
export const Behavior = {
  track(event: string, context: BehaviorContext = {}): void {
    findExisting(behaviorTracker)?.track(event, context)
  },

  cardClick(surface: string, targetType: string, { position, targetKey, workId, collectionId }: CardClick = {}): void {
    const properties = { surface, target_type: targetType, position, target_key: targetKey }
    Behavior.track('card_click', { properties, workId, collectionId })
  },
}
