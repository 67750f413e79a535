import { Accounts } from './accounts'
import { Sessions } from './sessions'
import { works } from './works'

/** All that the server remembers within a run. Each area keeps what it stores in a field of its own. */
export class State {
  /** Which environment the server says it is, and what it offers. */
  runtime = { environment: 'beta', features: { bookmark_positions: true, ai_collection: true } }
  readonly accounts = new Accounts()
  readonly sessions = new Sessions()
  works = works
}
