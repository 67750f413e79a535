/** How light a colour ("#rrggbb", an alpha is left out) looks to the eye, from 0 for black to 1 for white. */
export function luminanceOf(color: string): number {
  const [red, green, blue] = [1, 3, 5].map((at) => linear(Number.parseInt(color.slice(at, at + 2), 16) / 255))
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

/** The light that a channel gives, out of its share on the screen's curve. */
const linear = (share: number) => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4)

/** Whether dark text is easier to read on a colour than light text. */
export const wantsDarkText = (color: string): boolean => luminanceOf(color) > 0.19
