/** Colours the bars that the device shows around the page. It picks light or dark signs for them by itself. */
export function paintSystemBars(color: string): void {
  const known = document.querySelector<HTMLMetaElement>('meta[name=theme-color]')
  const tag = known ?? document.head.appendChild(document.createElement('meta'))
  tag.name = 'theme-color'
  tag.content = color
}
