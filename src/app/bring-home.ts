/** Fetches the code of the main page and its first tab, for a start that leads there. */
export function bringHome(): void {
  const parts = [import('./shell/application-page'), import('../pages/home/home-page')]
  // Whoever opens them tells that they can't be had.
  Promise.all(parts).catch(() => {})
}

/** For a start that leads to another page: it can't be asked for before. */
export function bringPageFiles(): void {
  import('./page-files').catch(() => {})
}
