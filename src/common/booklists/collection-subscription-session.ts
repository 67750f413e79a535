import { readerCollectionApi } from '../../api/collections/reader-collection-api'
import { AccountResetOrder, registerAccountReset } from '../../core/account-scope'
import { Behavior } from '../../core/behavior'
import { find, service } from '../../core/registry'
import { KeptChoices } from '../sending/kept-choices'
import type { Choice } from '../sending/own-choices'

/** What a page's own answer says of a booklist. */
interface ServerSubscription {
  readonly collectionId: string
  readonly subscribed: boolean
  readonly subscriberCount: number
}

/** Which booklists the reader subscribes to, the same on every page that shows one. Lives as long as the app. */
export class CollectionSubscriptionSession {
  private readonly api = find(readerCollectionApi)
  private readonly choices = new KeptChoices(
    'subscriptions',
    'CollectionSubscriptionSession',
    '文集订阅写请求失败',
    (collectionId, subscribed) => this.choice(collectionId, subscribed),
  )

  constructor() {
    const order = AccountResetOrder.collectionSubscriptionSession
    registerAccountReset({ order, name: 'collectionSubscriptions', reset: () => this.choices.reset() })
  }

  isSubscribed = ({ collectionId, subscribed }: Omit<ServerSubscription, 'subscriberCount'>): boolean =>
    this.choices.isOn(collectionId, subscribed)

  /** The server's count with the reader's own change in it. */
  displayCount = ({ collectionId, subscriberCount, subscribed }: ServerSubscription): number =>
    this.choices.count(collectionId, subscriberCount, subscribed)

  /** While it is true, lists of subscribed booklists are older than what the reader has chosen. */
  get hasPendingWrites(): boolean {
    return this.choices.hasPending
  }

  /** Subscribes or ends that; false when the server refused it. */
  toggle = (collection: Omit<ServerSubscription, 'subscriberCount'>): Promise<boolean> =>
    this.choices.choose(collection.collectionId, !this.isSubscribed(collection))

  private choice(collectionId: string, subscribed: boolean): Choice {
    const save = async () => {
      await (subscribed ? this.api.subscribe(collectionId) : this.api.unsubscribe(collectionId))
      Behavior.track('collection_subscribe', { collectionId, properties: { subscribed } })
    }
    const read = async () => (await this.api.detail(collectionId).askServer()).subscribed
    return { save, read }
  }
}

export const collectionSubscriptionSession = service(
  'CollectionSubscriptionSession',
  () => new CollectionSubscriptionSession(),
)
