import { developerLog } from '../../core/developer-log'
import { imageTypeOf } from '../../core/image-type'
import { asFailure, Failure } from '../../platform/failure'
import { pickFile } from '../../platform/pick-file'
import { preparePicture } from '../../platform/prepare-picture'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

export type ChosenPicture = Blob

const longestSide = 1280
export const pictureEndings = ['jpg', 'jpeg', 'png', 'webp']

/** Ready to be sent; null for what is no picture of a kind that the server takes. */
export async function preparedPicture(file: Blob): Promise<ChosenPicture | null> {
  if (!imageTypeOf(new Uint8Array(await file.slice(0, 16).arrayBuffer()))) return null
  const { bytes, type } = await preparePicture(file, { longest: longestSide, keepsPng: true })
  return new Blob([bytes], { type })
}

/** Lets the author choose a picture; null when they choose none, or one that can't be used, which they are told. */
export async function pickPicture(): Promise<ChosenPicture | null> {
  const text = textNow(VarnelPublishFlowPageText)
  try {
    const file = await pickFile(pictureEndings)
    const picture = file && (await preparedPicture(file))
    if (file && !picture) VarnelToast.show(text.illustrationFormatUnsupported)
    return picture
  } catch (thrown) {
    if (!(thrown instanceof Failure)) throw thrown
    developerLog('pickPicture', 'A picture could not be taken', asFailure(thrown))
    VarnelToast.show(text.coverPickFailed)
    return null
  }
}

export const bytesOf = async (picture: Blob): Promise<Uint8Array<ArrayBuffer>> =>
  new Uint8Array(await picture.arrayBuffer())
