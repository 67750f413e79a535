const bookmarkPositions = '/api/v1/reader/bookmarks/:param/positions'

export const isContractPath = (path: string) => /^\/api\/[A-Za-z0-9_./:-]+$/.test(path)

/** Two endpoints that the server switches on by itself, apart from all other unpublished ones. */
export const isBookmarkPositionContract = (method: string, path: string) =>
  (method === 'POST' && path === bookmarkPositions) || (method === 'DELETE' && path === `${bookmarkPositions}/:param`)
