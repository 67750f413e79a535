import { computed, signal } from '@preact/signals'
import type { WorkAssetApi } from '../../api/publishing/work-asset-api'
import { ChapterIllustrations, type EditedText } from '../../core/chapter-illustrations'
import { developerLog } from '../../core/developer-log'
import { sha256Hex } from '../../core/digest'
import { imageTypeOf } from '../../core/image-type'
import { type Json, jsonMap, jsonStringOrNull } from '../../core/json'
import { invalidResponse } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { chapterImageUploadError } from './chapter-image-upload-error'
import { bytesOf, type ChosenPicture, pickPicture } from './pick-picture'

export const mostIllustrations = 9

type Uploads = Pick<WorkAssetApi, 'uploadImageAsset'>

/** The one above a chapter, as the server has it. */
interface SavedHeader {
  readonly assetId: string
  /** The picture itself or its address; null where this device knows neither. */
  readonly picture: Blob | string | null
}

/** The pictures of a chapter that is being written: one above it, and those in its text. */
export class ChapterImages {
  private readonly saved = signal<SavedHeader | null>(null)
  private readonly chosen = signal<ChosenPicture | null>(null)
  private readonly removed = signal(false)
  private uploaded: { readonly picture: ChosenPicture; readonly assetId: string } | null = null
  /** By their digests, those of the text that this device has. */
  private readonly pictures = signal<ReadonlyMap<string, Blob>>(new Map())
  /** By the same, the names under which the server can be asked for them; none for those of earlier versions. */
  readonly assetIds = signal<Json | undefined>(undefined)
  private readonly attached = signal<readonly string[]>([])
  private readonly uploading = signal(false)
  readonly error = signal<VarnelInlineError | null>(null)
  /** Counts the chapters that were written here: a picture belongs to the one for which it was chosen. */
  private turn = 0

  constructor(private readonly uploads: Uploads) {}

  readonly hasHeader = computed(() => this.chosen.value !== null || (this.saved.value !== null && !this.removed.value))
  readonly headerPicture = computed(() => {
    if (this.chosen.value) return this.chosen.value
    return this.removed.value ? null : (this.saved.value?.picture ?? null)
  })
  readonly hasNewHeader = computed(() => this.chosen.value !== null)
  /** The server has one that shall go. */
  readonly removesHeader = computed(() => this.removed.value && this.chosen.value === null)
  readonly isUploading = computed(() => this.uploading.value)

  get savedHeaderId(): string | null {
    return this.saved.value?.assetId ?? null
  }

  /** Begins with another chapter. */
  begin({ headerAssetId = null, header = null }: { headerAssetId?: string | null; header?: Blob | null } = {}): void {
    this.turn++
    this.attached.value = []
    this.uploading.value = false
    this.error.value = null
    this.savedAs(headerAssetId)
    this.chosen.value = header
  }

  /** The server has the chapter with this header. A picture that was sent from here goes on being shown. */
  savedAs(assetId: string | null): void {
    const former = this.saved.peek()
    const sent = this.uploaded?.assetId === assetId ? this.uploaded.picture : null
    if (assetId === null) this.saved.value = null
    else if (sent || former?.assetId !== assetId) this.saved.value = { assetId, picture: sent }
    this.chosen.value = null
    this.removed.value = false
  }

  /** Where the server shows the saved header. */
  showSavedAt(address: string): void {
    const saved = this.saved.peek()
    if (saved) this.saved.value = { ...saved, picture: address }
  }

  chooseHeader(picture: ChosenPicture): void {
    this.chosen.value = picture
    this.removed.value = false
  }

  removeHeader(): void {
    this.chosen.value = null
    this.removed.value = this.saved.peek() !== null
  }

  /** The server has forgotten the one that was sent: it is sent anew. */
  forgetUploadedHeader(): void {
    this.uploaded = null
  }

  /** Sends the new header, once; null where there is none. */
  async uploadHeader(): Promise<string | null> {
    const picture = this.chosen.peek()
    if (!picture) return null
    if (this.uploaded?.picture !== picture) {
      const bytes = await bytesOf(picture)
      const { assetId } = await this.uploads.uploadImageAsset(bytes, imageTypeOf(bytes) ?? '', 'chapter_header')
      this.uploaded = { picture, assetId }
    }
    return this.uploaded.assetId
  }

  /** Those that the author has added here, and whatever else the text shows. */
  illustrationsOf = (text: string): readonly string[] => [
    ...new Set([...this.attached.value, ...ChapterIllustrations.digestsIn(text)]),
  ]

  illustration = (digest: string): Blob | null => this.pictures.value.get(digest) ?? null

  /** Shows one that the device has kept. */
  know(digest: string, picture: Blob): void {
    this.pictures.value = new Map(this.pictures.peek()).set(digest, picture)
  }

  /**
   * Lets the author choose a picture, sends it, and gives the text with it at the caret; null where nothing was added.
   * `read` tells how the text stands by then.
   */
  async insert(
    read: () => EditedText,
    keep: (digest: string, picture: ChosenPicture) => void = () => {},
  ): Promise<EditedText | null> {
    const text = textNow(VarnelPublishFlowPageText)
    if (this.uploading.peek()) return null
    if (this.illustrationsOf(read().text).length >= mostIllustrations) {
      VarnelToast.show(text.illustrationLimit)
      return null
    }
    const turn = this.turn
    const picture = await pickPicture()
    if (!picture || turn !== this.turn || this.uploading.peek()) return null
    this.uploading.value = true
    this.error.value = null
    try {
      const digest = await this.sent(picture, this.illustrationsOf(read().text))
      if (turn !== this.turn) return null
      keep(digest, picture)
      this.know(digest, picture)
      this.attached.value = [...new Set([...this.attached.peek(), digest])]
      return ChapterIllustrations.insert(read(), digest)
    } catch (thrown) {
      const failure = asFailure(thrown)
      developerLog('ChapterImages', 'A picture for a chapter was not sent', failure)
      const fallback = () => textNow(VarnelPublishFlowPageText).illustrationUploadFailed
      if (turn === this.turn) this.error.value = chapterImageUploadError(failure, { fallback })
      return null
    } finally {
      if (turn === this.turn) this.uploading.value = false
    }
  }

  /**
   * Sends the pictures of a text anew that the server has lost, and gives the text with their present names; null when one
   * isn't on the device any more. The picture above the chapter goes with the next `uploadHeader`.
   */
  async sendAgain(
    text: string,
    isLost: (assetId: string) => Promise<boolean>,
    keep: (digest: string, picture: ChosenPicture) => Promise<void>,
  ): Promise<string | null> {
    if (this.uploaded && (await isLost(this.uploaded.assetId))) this.uploaded = null
    let renewed = text
    for (const digest of ChapterIllustrations.digestsIn(text)) {
      const assetId = jsonStringOrNull(jsonMap(this.assetIds.peek()), digest)
      if (assetId && !(await isLost(assetId))) continue
      const picture = this.illustration(digest)
      if (!picture) return null
      const named = await this.sent(picture, [])
      if (named === digest) continue
      await keep(named, picture)
      this.know(named, picture)
      renewed = renewed.replaceAll(digest, named)
    }
    return renewed
  }

  /** The text without the picture. */
  remove(text: string, digest: string): string {
    this.attached.value = this.attached.peek().filter((it) => it !== digest)
    return ChapterIllustrations.without(text, digest)
  }

  /** The digest by which the server names the picture; one that the chapter has already isn't sent again. */
  private async sent(picture: ChosenPicture, present: readonly string[]): Promise<string> {
    const bytes = await bytesOf(picture)
    const digest = sha256Hex(bytes)
    if (present.includes(digest)) return digest
    const asset = await this.uploads.uploadImageAsset(bytes, imageTypeOf(bytes) ?? '', 'chapter_body')
    const named = ChapterIllustrations.digestOf(asset.reference)
    if (!named) throw invalidResponse()
    this.assetIds.value = { ...this.assetIds.peek(), [named]: asset.assetId }
    return named
  }
}
