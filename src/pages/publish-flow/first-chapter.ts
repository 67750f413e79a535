import { computed, signal } from '@preact/signals'
import { mostHanInChapter } from '../../common/authoring/chapter-body-field'
import { ChapterImages } from '../../common/authoring/chapter-images'
import { bytesOf, type ChosenPicture, pickPicture } from '../../common/authoring/pick-picture'
import { ChapterIllustrations } from '../../core/chapter-illustrations'
import { decodeText } from '../../core/decode-text'
import { developerLog } from '../../core/developer-log'
import { graphemesOf } from '../../core/graphemes'
import { isJsonObject } from '../../core/json'
import { Failure } from '../../platform/failure'
import { pickFile, readFile } from '../../platform/pick-file'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import type { PublishCore } from './publish-core'
import { languageOfApp } from './work-facts'

export const longestChapterTitle = 500

/** As authors count: characters that aren't blank. */
const countOf = (text: string) => graphemesOf(text).filter((it) => it.trim() !== '').length

/** The chapter with which a new work appears, where it is written here. */
export class FirstChapter {
  readonly title = signal('')
  readonly body = signal('')
  readonly images: ChapterImages
  /** The name by which the device keeps the picture above it. */
  private readonly headerImage = signal<string | null>(null)
  private readonly importedFile = signal<string | null>(null)
  /** Ends when the pictures of an earlier day are there. */
  restored: Promise<void> = Promise.resolve()

  constructor(private readonly core: PublishCore) {
    this.images = new ChapterImages(core.api)
    core.keep({
      write: () => ({
        chapter_title: this.title.value,
        imported_file: this.importedFile.value,
        illustration_asset_ids: this.images.assetIds.value,
      }),
      // What was written stays there while the author tries a book file.
      draft: () => ({
        body: this.body.value,
        headerImage: this.headerImage.value,
        illustrations: [...ChapterIllustrations.digestsIn(this.body.value)],
      }),
      read: ({ chapter_title, imported_file, illustration_asset_ids }, draft) => {
        this.title.value = typeof chapter_title === 'string' ? chapter_title : (draft?.title ?? '')
        this.body.value = draft?.body ?? ''
        this.headerImage.value = draft?.headerImage ?? null
        this.importedFile.value = typeof imported_file === 'string' ? imported_file : null
        this.images.begin()
        this.images.assetIds.value = isJsonObject(illustration_asset_ids) ? illustration_asset_ids : undefined
        this.restored = this.showPictures()
      },
    })
  }

  readonly wordCount = computed(() => countOf(ChapterIllustrations.withoutAll(this.body.value)))
  readonly illustrationCount = computed(() => ChapterIllustrations.digestsIn(this.body.value).length)
  readonly fileName = computed(() => this.importedFile.value)
  readonly isHeaderKept = computed(() => this.headerImage.value !== null)

  /** The files that belong to it. */
  readonly pictureNames = computed((): readonly string[] => [
    ...(this.headerImage.value ? [this.headerImage.value] : []),
    ...ChapterIllustrations.digestsIn(this.body.value).map((digest) => `body-${digest}`),
  ])

  fits = (longest: number): boolean =>
    ContentTextLimits.fits(this.title.value, longestChapterTitle) &&
    ContentTextLimits.fits(this.body.value, longest, { maxHan: mostHanInChapter })

  pickHeader = async (): Promise<void> => {
    const picture = this.core.isClosed.peek() ? null : await pickPicture()
    if (!picture) return
    const name = await this.core.draft.pictures.keepHeader(await bytesOf(picture))
    if (!this.core.isCurrent() || this.core.isClosed.peek()) return
    this.images.chooseHeader(picture)
    this.images.error.value = null
    this.headerImage.value = name
  }

  removeHeader = (): void => {
    if (this.core.isClosed.peek()) return
    this.images.removeHeader()
    this.headerImage.value = null
  }

  /** Whether the device has lost the picture above the chapter; from then on there is none. */
  forgetLostHeader(): boolean {
    const isLost = this.headerImage.peek() !== null && !this.images.hasHeader.peek()
    if (isLost) this.headerImage.value = null
    return isLost
  }

  keepIllustration = async (digest: string, picture: ChosenPicture): Promise<void> => {
    await this.core.draft.pictures.keepIllustration(digest, await bytesOf(picture))
  }

  /** Puts a text file behind what is there. */
  importFile = async (): Promise<void> => {
    const file = this.core.isClosed.peek() ? null : await pickFile(['txt', 'md'])
    if (!file || this.core.isClosed.peek()) return
    const text = textNow(VarnelPublishFlowPageText)
    if (!/\.(txt|md)$/i.test(file.name)) return VarnelToast.show(text.importUnsupported)
    try {
      const words = decodeText(await readFile(file), languageOfApp()).trim()
      if (words === '') return VarnelToast.show(text.importFailed)
      const before = this.body.peek()
      this.body.value = before.trim() === '' ? words : `${before}\n\n${words}`
      this.importedFile.value = file.name
      VarnelToast.show(text.importSucceeded(countOf(words)))
    } catch (thrown) {
      if (!(thrown instanceof Failure)) throw thrown
      developerLog('PublishFlowController', '导入 txt / md 失败', thrown)
      VarnelToast.show(text.importFailed)
    }
  }

  private async showPictures(): Promise<void> {
    const { pictures } = this.core.draft
    const header = this.headerImage.peek()
    const shown = header && (await pictures.read(header))
    if (shown && this.core.isCurrent() && this.headerImage.peek() === header) this.images.chooseHeader(shown)
    for (const digest of ChapterIllustrations.digestsIn(this.body.peek())) {
      const picture = await pictures.read(`body-${digest}`)
      if (!this.core.isCurrent()) return
      if (picture) this.images.know(digest, picture)
    }
  }
}
