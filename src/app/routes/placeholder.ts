/** What a route shows until its page is built. */
export const placeholder = { load: () => import('../placeholder/placeholder-page') }
