/** Where a server says which environment it is. */
export const runtimePath = '/api/v1/client/runtime'
