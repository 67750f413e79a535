import { DraftPictures } from '../../common/authoring/draft-pictures'
import { bytesOf } from '../../common/authoring/pick-picture'
import { accountValue } from '../../common/sending/account-value'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { EssayPicture } from './essay-text'

interface Written {
  readonly title: string
  readonly text: string
  /** Where the words between the pictures end. */
  readonly ends: readonly number[]
}

interface Kept extends Written {
  readonly pictures: readonly { readonly imageId: string | null; readonly name: string | null }[]
}

/**
 * An essay whose page has closed under its author's hands, such as when their session ended. It waits on the device until
 * they open the page again.
 */
export class LeftEssay {
  private readonly record
  private readonly files
  private isOver = false
  /** Under which names the device has the chosen pictures. */
  private readonly names = new Map<Blob, string | null>()

  constructor(essayId = 'new') {
    this.record = accountValue<Kept>(`essay.${essayId}`)
    this.files = new DraftPictures(`essay.${essayId}`, find(localStorageService).userId ?? undefined)
  }

  isThere = (): boolean => this.record.read() !== null

  async read(): Promise<(Written & { readonly pictures: readonly EssayPicture[] }) | null> {
    const kept = this.record.read()
    if (!kept) return null
    const pictures = await Promise.all(
      kept.pictures.map(async ({ imageId, name }) => {
        const chosen = name === null ? null : await this.files.read(name)
        if (chosen) this.names.set(chosen, name)
        return chosen || imageId !== null ? [new EssayPicture(chosen, imageId)] : []
      }),
    )
    return { ...kept, pictures: pictures.flat() }
  }

  async keep(written: Written, pictures: readonly EssayPicture[]): Promise<void> {
    const nameOf = ({ chosen }: EssayPicture) => (chosen && this.names.get(chosen)) ?? null
    const write = () =>
      this.record.write({
        ...written,
        pictures: pictures.map((picture) => ({ imageId: picture.imageId, name: nameOf(picture) })),
      })
    this.isOver = false
    // The words are safe at once, new pictures a little later.
    write()
    for (const { chosen } of pictures) {
      if (chosen && !this.names.get(chosen)) this.names.set(chosen, await this.files.keepHeader(await bytesOf(chosen)))
    }
    if (this.isOver) return
    write()
    await this.files.keepOnly(pictures.map(nameOf).filter((name) => name !== null))
  }

  /** It was published, or given up. */
  forget(): void {
    this.isOver = true
    this.record.write(null)
    void this.files.keepOnly([])
  }
}
