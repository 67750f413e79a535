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
        return chosen || imageId !== null ? [new EssayPicture(chosen, imageId)] : []
      }),
    )
    return { ...kept, pictures: pictures.flat() }
  }

  async keep(written: Written, pictures: readonly EssayPicture[]): Promise<void> {
    const write = (names: readonly (string | null)[]) =>
      this.record.write({
        ...written,
        pictures: pictures.map(({ imageId }, index) => ({ imageId, name: names[index] ?? null })),
      })
    // The words are safe at once, the pictures a little later.
    write([])
    const names: (string | null)[] = []
    for (const { chosen } of pictures) names.push(chosen && (await this.files.keepHeader(await bytesOf(chosen))))
    if (this.isOver) return
    write(names)
    await this.files.keepOnly(names.filter((name) => name !== null))
  }

  /** It was published, or given up. */
  forget(): void {
    this.isOver = true
    this.record.write(null)
    void this.files.keepOnly([])
  }
}
