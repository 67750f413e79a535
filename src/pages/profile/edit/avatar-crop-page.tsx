import { useLayoutEffect, useRef } from 'preact/hooks'
import type { AvatarCropArgs } from '../../../common/route-arguments/settings-routes'
import { type PageProps, pageModule } from '../../../navigation/route'
import { VarnelAvatarCropPageText } from '../../../text/groups/account/avatar-crop-text'
import { useText } from '../../../text/use-text'
import { VarnelPressable } from '../../../ui/controls/varnel-pressable'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { Fingers } from '../../../ui/viewer/fingers'
import { AvatarCropController } from './avatar-crop-controller'
import styles from './avatar-crop-page.module.css'

type Props = PageProps<AvatarCropController>

function AvatarCropPage({ controller }: Props) {
  const text = useText(VarnelAvatarCropPageText)
  const isExporting = controller.isExporting.value
  return (
    <main class={styles.page}>
      <header class={styles.head}>
        <h1>{text.title}</h1>
        <p>{text.hint}</p>
      </header>
      {controller.isUnreadable.value ? (
        <div class={styles.trouble}>
          <VarnelPageState title={text.decodeFailed} action={{ label: text.back, onPress: controller.cancel }} />
        </div>
      ) : (
        <Table controller={controller} />
      )}
      <footer class={styles.actions}>
        <VarnelPressable class={styles.action} onTap={isExporting ? undefined : controller.cancel}>
          {text.cancel}
        </VarnelPressable>
        <VarnelPressable
          class={`${styles.action} ${styles.main}`}
          onTap={controller.canConfirm.value ? () => void controller.confirm() : undefined}
          data-key="avatar-crop-confirm"
        >
          {text.confirm}
        </VarnelPressable>
      </footer>
    </main>
  )
}

const steps: Readonly<Record<string, readonly [x: number, y: number, growth: number]>> = {
  ArrowLeft: [16, 0, 1],
  ArrowRight: [-16, 0, 1],
  ArrowUp: [0, 16, 1],
  ArrowDown: [0, -16, 1],
  '+': [0, 0, 1.1],
  '=': [0, 0, 1.1],
  '-': [0, 0, 1 / 1.1],
}

/** The picture, and over it the square that will be cut out. */
function Table({ controller }: Props) {
  const { hint } = useText(VarnelAvatarCropPageText)
  const table = useRef<HTMLDivElement>(null)
  const square = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const element = table.current!
    controller.corner = () => square.current!.getBoundingClientRect()
    const measured = new ResizeObserver(() => {
      controller.squareSide.value = Math.max(0, Math.min(element.clientWidth, element.clientHeight) - 40)
    })
    measured.observe(element)
    const onWheel = (event: WheelEvent) => {
      event.preventDefault()
      controller.nudge({ x: 0, y: 0 }, Math.exp(-event.deltaY / 300))
    }
    element.addEventListener('wheel', onWheel, { passive: false })
    const stop = new Fingers(element, controller).listen()
    return () => {
      measured.disconnect()
      element.removeEventListener('wheel', onWheel)
      stop()
    }
  }, [controller])

  const { scale, x, y } = controller.place.value
  const side = `${controller.squareSide.value}px`
  return (
    <div
      ref={table}
      class={styles.table}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the picture is moved with the arrow keys
      tabIndex={0}
      role="img"
      aria-label={hint}
      onKeyDown={(event) => {
        const step = steps[event.key]
        if (!step) return
        event.preventDefault()
        controller.nudge({ x: step[0], y: step[1] }, step[2])
      }}
      data-key="avatar-crop-table"
    >
      <div ref={square} class={styles.square} style={{ width: side, height: side }}>
        <img
          class={controller.isHeld.value ? styles.picture : `${styles.picture} ${styles.gliding}`}
          src={controller.pictureUrl}
          alt=""
          draggable={false}
          style={{ transform: `translate(${x}px, ${y}px) scale(${scale})`, opacity: controller.picture.value ? 1 : 0 }}
          onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) => {
            controller.picture.value = { width, height }
          }}
          onError={() => {
            controller.isUnreadable.value = true
          }}
        />
        <div class={styles.mask} />
      </div>
    </div>
  )
}

export default pageModule({
  page: AvatarCropPage,
  controller: (args: AvatarCropArgs) => new AvatarCropController(args),
})
