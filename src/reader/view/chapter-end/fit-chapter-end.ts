/**
 * Takes away what the page has no room for. The author's note, or else a button for it, comes before the comments, and of
 * these the first ones stay. Works on the elements themselves, which the browser has just laid out as they will be seen.
 */
export function fitChapterEnd(end: HTMLElement, room: number, commentCount: number): void {
  const parts = (name: string) => [...end.querySelectorAll<HTMLElement>(`[data-part="${name}"]`)]
  const fits = (part: HTMLElement) => part.offsetTop + part.offsetHeight <= room + 0.5
  const [bar, noteButton, note, all] = ['bar', 'note-button', 'note', 'all'].map((name) => parts(name)[0])
  const comments = parts('comment')
  for (const part of [note, all, ...comments]) if (part) part.hidden = false
  bar!.removeAttribute('data-squeezed')

  if (note && noteButton) {
    noteButton.hidden = true
    note.hidden = !fits(note)
    noteButton.hidden = !note.hidden
  }
  if (!fits(bar!)) bar!.setAttribute('data-squeezed', '')

  const firstWithout = comments.findIndex((comment) => !fits(comment))
  const shown = firstWithout < 0 ? comments.length : firstWithout
  for (const comment of comments.slice(shown)) comment.hidden = true
  if (all) {
    all.hidden = shown === 0 || shown >= commentCount
    all.hidden ||= !fits(all)
  }
}
