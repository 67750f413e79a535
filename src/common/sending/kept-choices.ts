import { isJsonObject } from '../../core/json'
import { isGuest, sameAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import type { AccountRecord } from '../../core/storage/account-record'
import { localStorageService } from '../../core/storage/local-storage-service'
import { Failure, ignoreFailure } from '../../platform/failure'
import { LockFailure } from '../../platform/locks'
import { openTabChannel } from '../../platform/tab-channel'
import { type Choice, OwnChoices } from './own-choices'

type Open = Readonly<Record<string, boolean>>

/**
 * Choices that must not get lost with the page, as when a reader saves a work and leaves at once. Each is on the device
 * until the server has answered, and is made again at the next start or sign-in. Of several tabs one sends at a time, and
 * always what the reader has chosen last in any of them; the others show it.
 *
 * Each kind has its line in `app/kept-requests.ts`, for starts on which no page asks for it.
 */
export class KeptChoices extends OwnChoices {
  private readonly storage = find(localStorageService)
  private readonly record: AccountRecord<Open>
  private readonly tabs: BroadcastChannel | null

  constructor(
    kind: string,
    source: string,
    name: string,
    private readonly choiceOf: (id: string, isOn: boolean) => Choice,
  ) {
    super(source, name)
    this.record = { key: `kept.${kind}`, fromJson: (json) => (isJsonObject(json) ? (json as Open) : {}) }
    this.tabs = openTabChannel(this.record.key)
    this.tabs?.addEventListener('message', ({ data }) => this.follow(data))
    void this.resume()
  }

  override async choose(id: string, isOn: boolean, choice = this.choiceOf(id, isOn)): Promise<boolean> {
    if (id === '' || isGuest()) return false
    this.storage.changeRecord(this.record, (open) => ({ ...open, [id]: isOn }))
    return this.goOn(id, isOn, choice)
  }

  override reset(): void {
    super.reset()
    void this.resume()
  }

  /** Shows what another tab has saved, and ends as the server has it: this tab may have been the later one. */
  private follow([account, id, isOn]: readonly [string, string, boolean]): void {
    if (account !== this.storage.userId || this.isPending(id)) return
    const { read } = this.choiceOf(id, isOn)
    void this.turn(id, { state: isOn, save: read, read })
  }

  private async resume(): Promise<void> {
    // Its owner is still being made, or is forgetting the former account.
    await null
    if (isGuest()) return
    for (const [id, isOn] of Object.entries(this.storage.readRecord(this.record))) {
      void this.goOn(id, isOn, { ...this.choiceOf(id, isOn), isOpen: true })
    }
  }

  private async goOn(id: string, isOn: boolean, choice: Choice): Promise<boolean> {
    const isSameAccount = sameAccount()
    const save = () => this.saveNewest(id, isOn, choice, isSameAccount)
    const stands = await this.turn(id, { ...choice, state: isOn, save })
    if (!isSameAccount()) return stands
    // Also when the server has refused it.
    this.settled(id, isOn)
    const newer = this.newest(id)
    return newer === undefined ? stands : this.goOn(id, newer, this.choiceOf(id, newer))
  }

  /** Gives how it stands now: another tab may have turned it round, or been quicker. */
  private async saveNewest(id: string, isOn: boolean, choice: Choice, isSameAccount: () => boolean): Promise<boolean> {
    const save = async () => {
      await this.settled(id, null)
      if (!isSameAccount()) throw new Failure('It waits for the next sign-in')
      const newest = this.newest(id)
      if (newest === undefined) return choice.read()
      await (newest === isOn ? choice : this.choiceOf(id, newest)).save()
      if (!isSameAccount()) return newest
      this.tabs?.postMessage([this.storage.userId, id, newest])
      await this.settled(id, newest)
      return newest
    }
    try {
      return await this.storage.inOneTab(`${this.storage.accountKey(this.record.key)}.${id}`, save)
    } catch (thrown) {
      // The other tab sleeps: phones do that to those that nobody sees.
      if (thrown instanceof LockFailure) return save()
      throw thrown
    }
  }

  private newest = (id: string): boolean | undefined => this.storage.readRecord(this.record)[id]

  /**
   * Keeps it no longer, unless the reader has chosen otherwise since. Waits until the record has met what other tabs have
   * written.
   */
  private settled(id: string, isOn: boolean | null): Promise<void> {
    this.storage.changeRecord(this.record, (open) => {
      const others = Object.entries(open).filter(([key, value]) => key !== id || value !== isOn)
      return others.length > 0 ? Object.fromEntries(others) : null
    })
    return this.storage.recordSaved(this.record).catch(ignoreFailure)
  }
}
