import { type ReadonlySignal, type Signal, signal } from '@preact/signals'
import type { ReaderDirectMessageApi } from '../../api/messages/reader-direct-message-api'
import { developerLog } from '../../core/developer-log'
import { asFailure } from '../../platform/failure'

const mostKept = 60

/** Pictures that readers send to each other. Nobody else may see them, so they have no address of their own. */
export class DirectMessagePictures {
  /** The one that was looked at last comes last. */
  private readonly kept = new Map<string, Signal<Blob | null>>()

  constructor(private readonly api: Pick<ReaderDirectMessageApi, 'imageBytes'>) {}

  /** Null until it has come. One that can't be had now is asked for anew by whoever shows it next. */
  of(imageId: string): ReadonlySignal<Blob | null> {
    const known = this.kept.get(imageId)
    if (known) return this.put(imageId, known)
    const picture = this.put(imageId, signal(null))
    void this.load(imageId, picture)
    return picture
  }

  /** For one that the device has sent itself. */
  keep = (imageId: string, picture: Blob): void => void this.put(imageId, signal(picture))

  clear = (): void => this.kept.clear()

  private put(imageId: string, picture: Signal<Blob | null>): Signal<Blob | null> {
    this.kept.delete(imageId)
    this.kept.set(imageId, picture)
    const [oldest] = this.kept.keys()
    if (this.kept.size > mostKept) this.kept.delete(oldest!)
    return picture
  }

  private async load(imageId: string, picture: Signal<Blob | null>): Promise<void> {
    try {
      picture.value = new Blob([(await this.api.imageBytes(imageId)) as Uint8Array<ArrayBuffer>])
    } catch (thrown) {
      developerLog('DirectMessagePictures', 'A picture of a conversation did not come', asFailure(thrown))
      if (this.kept.get(imageId) === picture) this.kept.delete(imageId)
    }
  }
}
