import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import type { RouteInput } from '../../navigation/route'
import { routeTable } from '../route-table'

let opened = 0

export class PlaceholderController extends PageController {
  readonly name = navigator.currentRoute
  /** Tells pages of one route apart. */
  readonly number = ++opened
  readonly routeNames = routeTable.map((route) => route.name)

  constructor(readonly input: RouteInput) {
    super()
  }

  open = (name: string) => {
    void navigator.push(`${name}?from=${this.number}`, null, { again: true })
  }

  back = () => {
    navigator.back()
  }
}
