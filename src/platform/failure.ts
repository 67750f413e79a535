/**
 * Whatever may go wrong outside the program: transport, server, storage, media, a plugin. Code that expects such a
 * fault catches `Failure` and lets everything else through to error capture, since that is a mistake in the program.
 * A failure never carries a request's body, its headers or a credential.
 */
export class Failure extends Error {
  override get name() {
    return this.constructor.name
  }

  constructor(message: string, options?: { cause?: unknown }) {
    super(message, options)
  }

  /** The server could not be reached, or is being replaced: it has refused nothing. */
  get isServerAway(): boolean {
    return false
  }
}

/** Rethrows what is not a `Failure`; for the head of a `catch` block that goes on with the failure. */
export function asFailure(thrown: unknown): Failure {
  if (thrown instanceof Failure) return thrown
  throw thrown
}

/** For `.catch` where nobody needs to hear of a failure. A mistake in the program still reaches error capture. */
export function ignoreFailure(thrown: unknown): undefined {
  if (!(thrown instanceof Failure)) throw thrown
}
