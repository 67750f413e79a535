import type { ComponentType } from 'preact'
import type { PageController } from './page-controller'

/** How a page enters: from the trailing edge, mirrored from the leading edge, or at once. */
export type PageTransition = 'slide' | 'mirrored' | 'none'

export interface PageProps<C extends PageController = PageController> {
  readonly controller: C
}

/** What a page was opened with: the object given to `push`, and the query of the pushed name. */
export interface RouteInput {
  readonly arguments: unknown
  readonly parameters: Readonly<Record<string, string>>
}

export const RouteInput = {
  none: { arguments: null, parameters: {} } as RouteInput,

  /** The arguments when they are of that class, else null. */
  argument: <T>(input: RouteInput, type: new (...args: never[]) => T): T | null =>
    input.arguments instanceof type ? input.arguments : null,

  /** A text argument, else the empty text. */
  text: (input: RouteInput): string => (typeof input.arguments === 'string' ? input.arguments : ''),

  /** An id that senders give as a text or as a parameter of the name. */
  id: (input: RouteInput, parameter: string): string => RouteInput.text(input) || (input.parameters[parameter] ?? ''),
}

/** A controller that belongs to somebody else: the page uses it and leaves it open. */
export class Borrowed<C extends PageController> {
  constructor(readonly controller: C) {}
}

/** The page's own file: what to show, and how its controller is made from the services it needs. */
export interface PageModule<C extends PageController = PageController> {
  readonly page: ComponentType<PageProps<C>>
  readonly controller: (input: RouteInput) => C | Borrowed<C>
}

export const pageModule = <C extends PageController>(module: PageModule<C>) => module as unknown as PageModule

/** One line of the route table. */
export interface Route {
  readonly name: string
  readonly transition: PageTransition
  readonly load: () => Promise<PageModule>
}

/** "/reader?workId=7" is the route "/reader" with the parameter workId. */
export function parseRouteName(location: string): { name: string; parameters: Readonly<Record<string, string>> } {
  const query = location.indexOf('?')
  if (query < 0) return { name: location, parameters: {} }
  return {
    name: location.slice(0, query),
    parameters: Object.fromEntries(new URLSearchParams(location.slice(query + 1))),
  }
}
