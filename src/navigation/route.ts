import type { ComponentType } from 'preact'
import type { PageController } from './page-controller'

/**
 * Every route with what it is opened with; `undefined` where that is nothing. The lines stand where the arguments are
 * declared (`common/route-arguments/`, a file a family), since nothing here knows a page.
 */
// biome-ignore lint/suspicious/noEmptyInterface: others add the lines
export interface RouteArguments {}

export type RouteName = keyof RouteArguments & string

/** Arguments come after the name; they may be left out where a page opens without them. */
export type ArgumentsOf<Name extends RouteName> = undefined extends RouteArguments[Name]
  ? [args?: RouteArguments[Name]]
  : [args: RouteArguments[Name]]

/** A page with what it is opened with, for who opens it later. */
export interface Destination<Name extends RouteName = RouteName> {
  readonly name: Name
  readonly args: RouteArguments[Name]
}

export const destination = <Name extends RouteName>(name: Name, ...[args]: ArgumentsOf<Name>): Destination => ({
  name,
  args: args as RouteArguments[Name],
})

/** How a page enters: from the trailing edge, mirrored from the leading edge, or at once. */
export type PageTransition = 'slide' | 'mirrored' | 'none'

export interface PageProps<C extends PageController = PageController> {
  readonly controller: C
}

/** The last lines of a page's own file: what to show, and how its controller is made from what the page is opened with. */
export interface PageModule<Args = never> {
  readonly page: ComponentType<PageProps>
  readonly controller: (args: Args) => PageController
}

interface PageParts<C extends PageController, Args> {
  readonly page: ComponentType<PageProps<C>>
  readonly controller: (args: Args) => C
}

export const pageModule = <C extends PageController, Args>(parts: PageParts<C, Args>) =>
  parts as unknown as PageModule<Args>

type FromAddress<Args> = (parameters: Readonly<Record<string, string>>) => Args | null

/** Fetches the file of a page. */
export type PageFile<Args = never> = () => Promise<{ readonly default: PageModule<Args> }>
export type PageFiles = { readonly [Name in RouteName]: PageFile<RouteArguments[Name]> }

/** One line of the route table. */
export type Route<Args = never> = {
  /** Whether guests may come here; they are led to sign-in otherwise. */
  readonly guests?: boolean | ((args: Args) => boolean)
  readonly transition?: PageTransition
} & (undefined extends Args
  ? { readonly address?: FromAddress<Args> }
  : {
      /**
       * What the page is opened with when it is reached by an address, such as "/reader?workId=7"; null when the address
       * doesn't say enough. A page that can open without arguments may do without this.
       */
      readonly address: FromAddress<Args>
    })

/** A route without its line doesn't compile. */
export type RouteTable = { readonly [Name in RouteName]: Route<RouteArguments[Name]> }
