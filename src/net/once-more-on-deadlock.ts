import { BackendApiError } from './backend-api-error'

/** Runs a write again at once when the server says that it only got in the way of another one. */
export async function onceMoreOnDeadlock<T>(write: () => Promise<T>): Promise<T> {
  try {
    return await write()
  } catch (thrown) {
    if (thrown instanceof BackendApiError && thrown.isDeadlock) return write()
    throw thrown
  }
}
