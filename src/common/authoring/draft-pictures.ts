import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { accountFiles } from '../../core/storage/account-files'
import { asFailure } from '../../platform/failure'

const nameFormat = /^(header-\d+|body-[0-9a-f]{64})$/

let lastNumber = 0

/** Names follow the clock, and never repeat. */
function newHeaderName(): string {
  lastNumber = Math.max(Date.now() * 1000, lastNumber + 1)
  return `header-${lastNumber}`
}

/**
 * The pictures of a draft, in the account's store on the device. A device that doesn't keep one costs the picture after
 * the next start, nothing else.
 */
export class DraftPictures {
  private readonly files

  constructor(
    private readonly draftId: string,
    userId?: string,
  ) {
    this.files = find(accountFiles).folder(`drafts/${encodeURIComponent(draftId)}`, userId)
  }

  /** Keeps a picture that stands above a chapter or on a cover; returns its name. */
  keepHeader = (bytes: Uint8Array<ArrayBuffer>): Promise<string | null> => this.keep(newHeaderName(), bytes)

  /** Keeps a picture of the text by the digest of the chosen file. */
  keepIllustration = (digest: string, bytes: Uint8Array<ArrayBuffer>): Promise<string | null> =>
    this.keep(`body-${digest}`, bytes)

  async read(name: string): Promise<Blob | null> {
    const bytes = nameFormat.test(name) ? await this.attempt('read', this.files.readBytes(name)) : null
    return bytes && new Blob([bytes])
  }

  /** Removes every picture whose name the draft doesn't say any more. */
  async keepOnly(names: readonly string[]): Promise<void> {
    if (names.length === 0) return void (await this.attempt('removed', this.files.removeAll()))
    const kept = await this.attempt('listed', this.files.list())
    for (const name of kept?.keys() ?? []) {
      if (!names.includes(name)) await this.attempt('removed', this.files.remove(name))
    }
  }

  /** Gives them to another draft. */
  async moveTo(heir: DraftPictures): Promise<void> {
    const names = await this.attempt('listed', this.files.list())
    for (const name of names?.keys() ?? []) {
      const bytes = await this.attempt('read', this.files.readBytes(name))
      if (bytes) await heir.keep(name, bytes)
    }
    await this.keepOnly([])
  }

  private async keep(name: string, bytes: Uint8Array<ArrayBuffer>): Promise<string | null> {
    if (!nameFormat.test(name)) return null
    const isKept = await this.attempt(
      'kept',
      this.files.write({ [name]: bytes }).then(() => true),
    )
    return isKept ? name : null
  }

  private async attempt<T>(what: string, work: Promise<T>): Promise<T | null> {
    try {
      return await work
    } catch (thrown) {
      developerLog('DraftPictures', `A picture of ${this.draftId} could not be ${what}`, asFailure(thrown))
      return null
    }
  }
}
