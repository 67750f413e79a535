import { parseRouteName, type Route, RouteInput } from './route'

export interface RouteRules {
  readonly routes: readonly Route[]
  /** The route to open instead, or null. Asked with the name alone, never with its query. */
  readonly redirect: (name: string) => string | null
  /** Where names lead that no route has. */
  readonly unknown: string
}

export interface RouteTarget {
  readonly route: Route
  readonly input: RouteInput
  readonly isRedirected: boolean
}

/** Knows the routes, and where a location leads. */
export class RouteFinder {
  constructor(private readonly rules: RouteRules) {}

  find(name: string | null): Route | undefined {
    return this.rules.routes.find((route) => route.name === name)
  }

  /** The guard may send the reader elsewhere, and then without what was to be opened. */
  resolve(location: string, args: unknown, skipRedirect = false): RouteTarget {
    const { name, parameters } = parseRouteName(location)
    const asked = this.find(name) ?? this.find(this.rules.unknown)
    if (!asked) throw new Error(`No route for ${name}`)
    const elsewhere = skipRedirect ? undefined : this.find(this.rules.redirect(asked.name))
    if (elsewhere) return { route: elsewhere, input: RouteInput.none, isRedirected: true }
    return { route: asked, input: { arguments: args ?? null, parameters }, isRedirected: false }
  }
}
