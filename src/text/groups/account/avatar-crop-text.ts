import { plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelAvatarCropPageText extends texts('pages.profileAvatarCrop', {
  title: plain,
  back: plain,
  hint: plain,
  confirm: plain,
  cancel: plain,
  decodeFailed: plain,
}) {}
