/**
 * The one public origin that a development or test page reaches through itself, where the local server stands. Builds
 * for users leave the setting out, and nothing of this remains in them.
 */
const originBehindPage: string | undefined = import.meta.env.VITE_LOCAL_ORIGIN_BEHIND_PAGE

/** Where the page finds what the server names by its public address; for pictures and other media. */
export function carriedAddress(url: string): string {
  if (!originBehindPage || !(url === originBehindPage || url.startsWith(`${originBehindPage}/`))) return url
  return `/local-server${url.slice(originBehindPage.length)}`
}
