import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks'
import { VarnelImageCache } from '../../../core/image-cache'
import { ignoreFailure } from '../../../platform/failure'
import { samplePicture } from '../../../platform/picture-sample'
import styles from './booklist-carousel.module.css'

/** So few points that the browser, drawing them large, blurs them by itself. */
const edge = 6
const drawnEdge = 48

interface Ground {
  readonly serial: number
  /** None leaves the plain ground. */
  readonly picture: OffscreenCanvas | undefined
}

/**
 * The cover in front, blurred and toned; each new one fades in over the last. Drawn once into a small picture: a blur that
 * is alive costs phones their frames.
 */
export function Backdrop({ cover }: { readonly cover: string }) {
  const [grounds, setGrounds] = useState<readonly Ground[]>([])
  useEffect(() => {
    let isWanted = true
    const show = (picture: OffscreenCanvas | undefined) => {
      if (!isWanted) return
      setGrounds((known) => [...known.slice(-1), { serial: (known.at(-1)?.serial ?? 0) + 1, picture }])
    }
    void (cover === '' ? Promise.resolve(undefined) : draw(cover).catch(ignoreFailure)).then(show)
    return () => {
      isWanted = false
    }
  }, [cover])
  return (
    <>
      {grounds.map((ground) => (
        <GroundPicture key={ground.serial} {...ground} />
      ))}
      <div class={styles.scrim} />
    </>
  )
}

function GroundPicture({ picture }: Ground) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    if (picture) canvas.current!.getContext('2d')!.drawImage(picture, 0, 0)
  }, [picture])
  return <canvas ref={canvas} class={styles.backdrop} width={drawnEdge} height={drawnEdge} />
}

async function draw(cover: string): Promise<OffscreenCanvas> {
  const pixels = await samplePicture(await VarnelImageCache.manager.load(cover), edge)
  const points = new OffscreenCanvas(edge, edge)
  points.getContext('2d')!.putImageData(new ImageData(new Uint8ClampedArray(pixels), edge, edge), 0, 0)
  const picture = new OffscreenCanvas(drawnEdge, drawnEdge)
  const context = picture.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(points, 0, 0, drawnEdge, drawnEdge)
  const tone = context.createLinearGradient(0, 0, drawnEdge, drawnEdge)
  tone.addColorStop(0, '#d98a4b')
  tone.addColorStop(1, '#3a2418')
  context.globalCompositeOperation = 'multiply'
  context.globalAlpha = 0.72
  context.fillStyle = tone
  context.fillRect(0, 0, drawnEdge, drawnEdge)
  return picture
}
