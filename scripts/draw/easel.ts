/*
 * Paints covers, portraits and pictures into the page body and offers this through window.easel.
 * Drawings arrive as SVG strings and are wrapped in a sheet; covers then get their words as HTML
 * laid on top. What depends on typefaces goes through two rounds of painting, and the methods for
 * single drawings return the size of what now lies on the page.
 */
import './easel.css'
import { coverOf, type Work } from './covers/cover-of.ts'
import { letter } from './lettering.ts'
import { banners } from './pictures/banners.ts'
import type { Picture } from './pictures/compose.ts'
import { essays } from './pictures/essays.ts'
import { explore } from './pictures/explore.ts'
import { paper } from './pictures/paper.ts'
import { rainyNight } from './pictures/rainy-night.ts'
import { waitingFerry } from './pictures/waiting-ferry.ts'
import { portrait, type Sitter } from './portrait.ts'

const pictures: readonly Picture[] = [...explore, ...banners, ...essays, rainyNight, paper]
/**
 * Strips the folders and the last ending: a/b/night.svg becomes night.
 */
const nameOf = (path: string) => path.replace(/^.*\/|\.\w+$/g, '')

interface Size {
  readonly width: number
  readonly height: number
}

/** An empty sheet on which the drawing lies, with its colours at hand. */
function sheetOf(drawing: string, { width, height }: Size, colors: object = {}): HTMLElement {
  const sheet = document.createElement('div')
  sheet.className = 'drawing'
  // A key such as ink becomes the property --ink, which everything inside the sheet inherits.
  for (const [name, color] of Object.entries(colors)) sheet.style.setProperty(`--${name}`, color)
  sheet.innerHTML = `<svg viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${drawing}</svg>`
  return sheet
}

function paintCover(work: Work, on: HTMLElement): void {
  const { art, lettering, palette } = coverOf(work)
  const sheet = sheetOf(art, { width: 500, height: 700 }, palette)
  // The sheet must be in the document before the lettering, since letter measures laid out text
  // and would read zero from a detached one.
  on.append(sheet)
  for (const each of lettering) letter(sheet, each)
}

/** Twice: the first time finds out which typefaces are needed, and only with them can text be fitted. */
async function paint(draw: (on: HTMLElement) => void): Promise<void> {
  // Measuring in the first round forces layout, which starts the loading of the typefaces that
  // fonts.ready then waits for. The body is emptied each time, so draw has to build everything
  // anew.
  for (let round = 0; round < 2; round++) {
    document.body.replaceChildren()
    draw(document.body)
    await document.fonts.ready
  }
}

const easel = {
  async cover(work: Work): Promise<Size> {
    await paint((body) => paintCover(work, body))
    return { width: 500, height: 700 }
  },

  // One round without waiting is enough, as no lettering is fitted here.
  face(sitter: Sitter): Size {
    const { art, colors } = portrait(sitter)
    const size = { width: 256, height: 256 }
    document.body.replaceChildren(sheetOf(art, size, colors))
    return size
  },

  pictures: () => pictures.map(({ path }) => ({ path, name: nameOf(path) })),

  async picture(path: string): Promise<Size> {
    // The path must be one of those that pictures lists; an unknown one throws at this line.
    const { width, height, draw } = pictures.find((each) => each.path === path)!
    await paint((body) => body.append(sheetOf(draw(), { width, height })))
    return { width, height }
  },

  /** Drawings that are kept as they are written. */
  texts: () =>
    Object.entries({ translation_wait: true, translation_wait_still: false }).map(([name, moves]) => ({
      name,
      path: `public/assets/svgs/${name}.svg`,
      text: waitingFerry(moves),
    })),

  async sheet(works: readonly Work[], ground: string): Promise<void> {
    // The zoom undoes the number of columns: 6 at 0.475 and 10 at 0.285 both make 1425 pixels of
    // covers across, gaps aside.
    const columns = works.length > 12 ? 10 : 6
    await paint((body) => {
      const table = document.createElement('div')
      table.className = 'sheet'
      table.style.cssText = `background:${ground};grid-template-columns:repeat(${columns},500px);zoom:${2.85 / columns}`
      body.append(table)
      for (const work of works) paintCover(work, table)
    })
  },
}

declare global {
  interface Window {
    easel: typeof easel
  }
}
// A module keeps its names to itself, so the object is hung on the window to be reached from
// outside.
window.easel = easel
