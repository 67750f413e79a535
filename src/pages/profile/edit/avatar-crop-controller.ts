import { computed, signal } from '@preact/signals'
import type { AvatarCropArgs } from '../../../common/route-arguments/settings-routes'
import { developerLog } from '../../../core/developer-log'
import { navigator } from '../../../navigation/navigator'
import { PageController } from '../../../navigation/page-controller'
import { asFailure } from '../../../platform/failure'
import { preparePicture } from '../../../platform/prepare-picture'
import type { FingerWatcher } from '../../../ui/viewer/fingers'
import type { Point, Size } from '../../../ui/viewer/zoom'
import { CropFrame, type CropPlace } from './crop-place'

/** Of the finished picture, in pixels. */
const side = 512
/** Behind a drawing that can be seen through: the colour of the app's pages by day. */
const paper = '#fbf7f0'

/** Lets the reader choose which square of a picture is to be their face; the page's result is that square as a JPEG. */
export class AvatarCropController extends PageController implements FingerWatcher {
  readonly pictureUrl: string
  readonly picture = signal<Size | null>(null)
  readonly isUnreadable = signal(false)
  readonly isExporting = signal(false)
  readonly squareSide = signal(0)
  readonly place = signal<CropPlace>({ scale: 1, x: 0, y: 0 })
  /** Between two moves the picture glides to where it covers the square. */
  readonly isHeld = signal(false)
  private heldPlace = this.place.peek()
  /** Where the square's corner is on the screen. */
  corner: () => Point = () => ({ x: 0, y: 0 })

  constructor(private readonly args: AvatarCropArgs) {
    super()
    this.pictureUrl = URL.createObjectURL(args.picture)
    this.onClose(() => URL.revokeObjectURL(this.pictureUrl))
    this.watch(
      () => this.frame.value,
      (frame) => {
        if (frame) this.place.value = frame.first
      },
    )
  }

  private readonly frame = computed(() => {
    const picture = this.picture.value
    return picture && this.squareSide.value > 0 ? new CropFrame(picture, this.squareSide.value) : null
  })

  readonly canConfirm = computed(() => this.frame.value !== null && !this.isExporting.value)

  hold = (): void => {
    this.isHeld.value = true
    this.heldPlace = this.place.peek()
  }

  move = (from: Point, to: Point, growth: number): void => {
    const frame = this.frame.peek()
    if (frame) this.place.value = frame.moved(this.heldPlace, this.seen(from), this.seen(to), growth)
  }

  release = (): void => {
    this.isHeld.value = false
    const frame = this.frame.peek()
    if (frame) this.place.value = frame.settled(this.place.peek())
  }

  tap = (): void => this.release()
  doubleTap = (): void => this.release()

  /** For mouse wheels and keys: from the middle of the square, by pixels and by a factor. */
  nudge = (by: Point, growth = 1): void => {
    const frame = this.frame.peek()
    if (!frame || this.isExporting.peek()) return
    const middle = { x: frame.side / 2, y: frame.side / 2 }
    const moved = frame.moved(this.place.peek(), middle, { x: middle.x + by.x, y: middle.y + by.y }, growth)
    this.place.value = frame.settled(moved)
  }

  confirm = async (): Promise<void> => {
    const frame = this.frame.peek()
    if (!frame || !this.canConfirm.peek()) return
    this.isExporting.value = true
    try {
      const part = frame.part(this.place.peek())
      const { bytes } = await preparePicture(this.args.picture, { longest: side, grows: true, part, paper })
      if (!this.isClosed) navigator.pop(bytes)
    } catch (thrown) {
      developerLog('AvatarCropController', '头像裁剪导出失败', asFailure(thrown))
      this.isUnreadable.value = true
    } finally {
      this.isExporting.value = false
    }
  }

  cancel = (): void => {
    if (!this.isExporting.peek()) navigator.pop()
  }

  private seen({ x, y }: Point): Point {
    const corner = this.corner()
    return { x: x - corner.x, y: y - corner.y }
  }
}
