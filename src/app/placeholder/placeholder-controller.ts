import { SafetyTargetType } from '../../api/safety/safety-target'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import type { RouteInput } from '../../navigation/route'
import { routeTable } from '../route-table'

/** Whoever wrote something on the page that is not there yet. */
const author = '5eadbeef-0000-4000-8000-000000000001'

let opened = 0

export class PlaceholderController extends PageController {
  readonly name = navigator.currentRoute
  /** Tells pages of one route apart. */
  readonly number = ++opened
  readonly routeNames = routeTable.map((route) => route.name)
  readonly report = openSafetyCallback(SafetyTargetType.user, author)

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
