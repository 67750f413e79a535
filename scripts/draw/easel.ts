import './easel.css'
import { coverOf, type Work } from './covers/cover-of.ts'
import { letter } from './lettering.ts'

interface Size {
  readonly width: number
  readonly height: number
}

function paintCover(work: Work): HTMLElement {
  const { art, lettering, palette } = coverOf(work)
  const sheet = document.createElement('div')
  sheet.className = 'cover'
  for (const [name, color] of Object.entries(palette)) sheet.style.setProperty(`--${name}`, color)
  sheet.innerHTML = `<svg viewBox="0 0 500 700" width="500" height="700">${art}</svg>`
  document.body.append(sheet)
  for (const each of lettering) letter(sheet, each)
  return sheet
}

/** Twice: what the first time finds out is which typefaces are needed, and only with them can text be fitted. */
async function paint(draw: () => void): Promise<void> {
  for (let round = 0; round < 2; round++) {
    document.body.replaceChildren()
    draw()
    await document.fonts.ready
  }
}

export const easel = {
  async cover(work: Work): Promise<Size> {
    await paint(() => paintCover(work))
    return { width: 500, height: 700 }
  },

  async sheet(works: readonly Work[], ground: string): Promise<void> {
    document.body.style.cssText = `background:${ground}`
    await paint(() => {
      const table = document.createElement('div')
      table.className = 'sheet'
      const columns = works.length > 12 ? 10 : 6
      table.style.gridTemplateColumns = `repeat(${columns}, 500px)`
      table.style.zoom = `${2.85 / columns}`
      document.body.append(table)
      for (const work of works) table.append(paintCover(work))
    })
  },
}

declare global {
  interface Window {
    easel: typeof easel
  }
}
window.easel = easel
