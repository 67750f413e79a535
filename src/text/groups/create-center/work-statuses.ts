/** Where an author's work stands, as the server and the review of it say. */
export const workStatuses = ['draft', 'approved', 'published', 'archived', 'deleted', 'rejected', 'reviewing'] as const
