/** Where the app's own files lie, whichever of its pages the browser was opened at. */
export const appAddress = (path = ''): string => new URL(import.meta.env.BASE_URL + path, location.href).href
