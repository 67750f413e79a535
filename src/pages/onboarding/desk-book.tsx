import { useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import { Mounted } from '../../common/scene/mounted'
import type { Box, OnboardingTrack } from '../../common/scene/onboarding-track'
import { fileCode } from '../../common/scene/scene-variant'
import { appAddress } from '../../platform/app-address'
import styles from './desk-book.module.css'
import { seenOf } from './framing'
import { warpPage } from './warp-page'

interface DeskBookProps {
  readonly track: OnboardingTrack
  /** The language in which the book lies open. */
  readonly code: string
  /** Points of the screen for a pixel of the film. */
  readonly scale: number
}

/** In milliseconds. */
const passingTime = 100

const surfaces = { left: 'pageL', right: 'pageR' } as const

/** Prints the open pages onto the blank ones of the desk. */
export function DeskBook({ track, code, scale }: DeskBookProps) {
  const spreads = useSignal<readonly HTMLCanvasElement[]>([])
  const place = seenOf([track.bounds('pageL'), track.bounds('pageR')], track)
  useEffect(() => {
    let isWanted = true
    const show = async () => {
      // A fast wheel passes languages whose pages nobody could see.
      await new Promise((resolve) => setTimeout(resolve, passingTime))
      if (!isWanted) return
      const spread = place && (await drawSpread(track, code, scale, place))
      // Those that are still fading in when the next ones come make room for them.
      if (spread && isWanted) spreads.value = [...spreads.peek().slice(-1), spread]
    }
    void show()
    return () => {
      isWanted = false
    }
  }, [track, code, scale])
  if (!place) return null
  const { left, top, right, bottom } = place
  const style = { inset: `${top}px auto auto ${left}px`, width: `${right - left}px`, height: `${bottom - top}px` }
  const [last] = spreads.value.slice(-1)
  // The first pages stand at once: the film has shown them already.
  const arriving = spreads.value.length > 1 ? styles.arriving : ''
  return spreads.value.map((spread) => (
    <Mounted
      key={spread.id}
      element={spread}
      class={`${styles.spread} ${spread === last ? arriving : styles.leaving}`}
      style={style}
    />
  ))
}

/** Null when the pages can't be had: then those before stay open. */
async function drawSpread(
  track: OnboardingTrack,
  code: string,
  scale: number,
  { left, top, right, bottom }: Box,
): Promise<HTMLCanvasElement | null> {
  const canvas = document.createElement('canvas')
  canvas.id = `spread-${code}-${scale}`
  canvas.width = Math.ceil((right - left) * scale)
  canvas.height = Math.ceil((bottom - top) * scale)
  const pen = canvas.getContext('2d', { willReadFrequently: true })
  const sides = ['left', 'right'] as const
  const pages = await Promise.all(sides.map((side) => loadPage(code, side))).catch(() => null)
  if (!pen || !pages) return null
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.scale(scale, scale)
  pen.translate(-left, -top)
  for (const [order, side] of sides.entries()) {
    const grid = track.grid(surfaces[side])
    if (grid) warpPage(pen, pages[order]!, grid)
  }
  leaveInk(pen)
  return canvas
}

/** Black where the picture is dark and nothing where it is white, so that the light of the lamp shows on the paper. */
function leaveInk(pen: CanvasRenderingContext2D): void {
  const picture = pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height)
  const { data } = picture
  for (let place = 0; place < data.length; place += 4) {
    data[place + 3] = 255 - data[place]!
    data[place] = data[place + 1] = data[place + 2] = 0
  }
  pen.putImageData(picture, 0, 0)
}

async function loadPage(code: string, side: 'left' | 'right'): Promise<HTMLImageElement> {
  const page = new Image()
  page.src = appAddress(`assets/onboarding/onboarding_book_${fileCode(code)}_${side}.png`)
  await page.decode()
  return page
}
