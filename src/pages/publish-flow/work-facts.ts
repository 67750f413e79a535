import { signal } from '@preact/signals'
import { chapterImageUploadError } from '../../common/authoring/chapter-image-upload-error'
import { bytesOf, type ChosenPicture, pickPicture } from '../../common/authoring/pick-picture'
import { imageTypeOf } from '../../core/image-type'
import { jsonString, jsonTrimmedOrNull } from '../../core/json'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { i18nService } from '../../text/i18n-service'
import type { VarnelInlineError } from '../../text/inline-error'
import { textNow } from '../../text/use-text'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import type { PublishCore } from './publish-core'

export const ageRatings = ['all', 'teen'] as const
export const aiLevels = ['l0', 'l1', 'l2', 'l3'] as const

export const languageOfApp = (): VarnelSupportedLanguage =>
  VarnelSupportedLanguage.fromLocale(find(i18nService).localeTag.peek()) ?? 'zhHans'

/** What a new work is called, says of itself and looks like. */
export class WorkFacts {
  readonly title = signal('')
  readonly summary = signal('')
  readonly language = signal(languageOfApp())
  readonly ageRating = signal<(typeof ageRatings)[number]>('all')
  readonly aiLevel = signal<(typeof aiLevels)[number]>('l0')
  readonly cover = signal<ChosenPicture | null>(null)
  readonly isUploadingCover = signal(false)
  readonly coverError = signal<VarnelInlineError | null>(null)
  /** The cover with the server, and on the device. */
  readonly coverAssetId = signal<string | null>(null)
  readonly coverFile = signal<string | null>(null)
  /** Ends when the cover of an earlier day is there. */
  restored: Promise<void> = Promise.resolve()

  constructor(private readonly core: PublishCore) {
    core.keep({
      write: () => ({
        work_title: this.title.value,
        summary: this.summary.value,
        locale: VarnelSupportedLanguage.code(this.language.value),
        age: this.ageRating.value,
        ai: this.aiLevel.value,
        cover_asset_id: this.coverAssetId.value,
        cover_file: this.coverFile.value,
      }),
      read: (release) => {
        this.title.value = jsonString(release, 'work_title')
        this.summary.value = jsonString(release, 'summary')
        this.language.value = VarnelSupportedLanguage.fromLocale(jsonString(release, 'locale')) ?? languageOfApp()
        this.ageRating.value = ageRatings.find((it) => it === release.age) ?? 'all'
        this.aiLevel.value = aiLevels.find((it) => it === release.ai) ?? 'l0'
        this.coverAssetId.value = jsonTrimmedOrNull(release, 'cover_asset_id')
        this.coverFile.value = jsonTrimmedOrNull(release, 'cover_file')
        this.restored = this.showCover()
      },
    })
  }

  pickCover = async (): Promise<void> => {
    if (this.core.isClosed.peek() || this.isUploadingCover.peek()) return
    const picture = await pickPicture()
    if (!picture || this.core.isClosed.peek()) return
    const file = await this.core.draft.pictures.keepHeader(await bytesOf(picture))
    if (!this.core.isCurrent() || this.core.isClosed.peek()) return
    if (await this.sendCover(picture)) {
      this.cover.value = picture
      this.coverFile.value = file
    }
  }

  /** The server has forgotten the picture. False when it can't be sent anew; one that is lost here too is given up. */
  sendCoverAgain = async (): Promise<boolean> => {
    const cover = this.cover.peek()
    if (cover) return this.sendCover(cover)
    this.coverError.value = () => textNow(VarnelPublishFlowPageText).missingDraftImage('work_cover')
    this.coverAssetId.value = null
    this.coverFile.value = null
    return false
  }

  private async sendCover(picture: ChosenPicture): Promise<boolean> {
    this.isUploadingCover.value = true
    this.coverError.value = null
    try {
      const bytes = await bytesOf(picture)
      const { assetId } = await this.core.api.uploadImageAsset(bytes, imageTypeOf(bytes) ?? '', 'work_cover')
      if (this.core.isCurrent()) this.coverAssetId.value = assetId
      return this.core.isCurrent()
    } catch (thrown) {
      const fallback = () => textNow(VarnelPublishFlowPageText).coverPickFailed
      if (this.core.isCurrent()) this.coverError.value = chapterImageUploadError(asFailure(thrown), { fallback })
      return false
    } finally {
      this.isUploadingCover.value = false
    }
  }

  private async showCover(): Promise<void> {
    const file = this.coverFile.peek()
    this.cover.value = null
    const picture = file && (await this.core.draft.pictures.read(file))
    if (picture && this.core.isCurrent() && this.coverFile.peek() === file) this.cover.value = picture
  }
}
