import { isJsonObject } from '../../core/json'
import { isGuest, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { type Choice, OwnChoices } from './own-choices'

type Open = Readonly<Record<string, boolean>>

/**
 * Choices that must not get lost with the page, as when a reader saves a work and leaves at once. Each is on the device
 * until the server has answered, and `goOn` makes it again at the next start or sign-in.
 *
 * Each kind has its line in `app/kept-requests.ts`, for starts on which no page asks for it.
 */
export class KeptChoices extends OwnChoices {
  private readonly storage = find(localStorageService)
  private readonly record: AccountRecord<Open>

  constructor(
    kind: string,
    source: string,
    name: string,
    private readonly goOn: (id: string, isOn: boolean) => unknown,
  ) {
    super(source, name)
    this.record = { key: `kept.${kind}`, fromJson: (json) => (isJsonObject(json) ? (json as Open) : {}) }
    void this.resume()
  }

  override async choose(id: string, isOn: boolean, choice: Choice): Promise<boolean> {
    if (id === '' || isGuest()) return false
    const isSameAccount = sameAccount()
    this.keep(id, isOn)
    const stands = await super.choose(id, isOn, choice)
    if (isSameAccount()) this.keep(id, null)
    return stands
  }

  override reset(): void {
    super.reset()
    void this.resume()
  }

  private async resume(): Promise<void> {
    // Its owner is still being made, or is forgetting the former account.
    await null
    if (isGuest()) return
    for (const [id, isOn] of Object.entries(this.storage.readRecord(this.record))) this.goOn(id, isOn)
  }

  private keep(id: string, isOn: boolean | null): void {
    this.storage.changeRecord(this.record, ({ [id]: _former, ...others }) => {
      const open = isOn === null ? others : { ...others, [id]: isOn }
      return Object.keys(open).length > 0 ? open : null
    })
  }
}
