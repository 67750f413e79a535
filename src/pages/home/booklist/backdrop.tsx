import { useEffect, useRef } from 'preact/hooks'
import { VarnelImageCache } from '../../../core/image-cache'
import { ignoreFailure } from '../../../platform/failure'
import { samplePicture } from '../../../platform/picture-sample'
import styles from './booklist-carousel.module.css'

/** So few points that the browser, drawing them large, blurs them by itself. */
const edge = 6
const drawnEdge = 48

/** The cover in front, blurred and toned. Drawn once into a small picture: a blur that is alive costs phones their frames. */
export function Backdrop({ cover }: { readonly cover: string }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    let isWanted = true
    void draw(cover).then((picture) => {
      // The card may have been taken away with its effect still to end.
      if (isWanted && picture) canvas.current?.getContext('2d')?.drawImage(picture, 0, 0)
    }, ignoreFailure)
    return () => {
      isWanted = false
    }
  }, [cover])
  return (
    <>
      <canvas ref={canvas} class={styles.backdrop} width={drawnEdge} height={drawnEdge} />
      <div class={styles.scrim} />
    </>
  )
}

async function draw(cover: string): Promise<OffscreenCanvas | null> {
  if (cover === '') return null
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
