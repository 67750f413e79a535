import { SafetyTargetType } from '../../api/safety/safety-target'
import { openSafetyCallback } from '../../common/safety/open-safety'
import { navigator } from '../../navigation/navigator'
import { PageController } from '../../navigation/page-controller'
import { type Destination, type PageProps, pageModule, type RouteName } from '../../navigation/route'
import { routeTable } from '../route-table'
import styles from './placeholder-page.module.css'

/** Whoever wrote something on the page that is not there yet. */
const author = '5eadbeef-0000-4000-8000-000000000001'

class PlaceholderController extends PageController {
  readonly name = navigator.currentRoute

  constructor(readonly args: unknown) {
    super()
  }
}

/**
 * Stands in for a page that is not built yet: tells what it was opened with and leads on to every other route,
 * and to a report as pages do that show what readers wrote.
 */
const PlaceholderPage = ({ controller }: PageProps<PlaceholderController>) => (
  <main class={styles.page} data-key="placeholder">
    <button type="button" onClick={() => navigator.back()} data-key="placeholder-back">
      ←
    </button>
    <button type="button" onClick={openSafetyCallback(SafetyTargetType.user, author)} data-key="placeholder-report">
      ⚑
    </button>
    <h1 data-key="placeholder-name">{controller.name}</h1>
    <pre data-key="placeholder-input">{JSON.stringify(controller.args, null, 2)}</pre>
    <ul>
      {(Object.keys(routeTable) as RouteName[]).map((route) => (
        <li key={route}>
          <button
            type="button"
            onClick={() => void navigator.go({ name: route, args: undefined } as Destination)}
            data-key={`open:${route}`}
          >
            {route}
          </button>
        </li>
      ))}
    </ul>
  </main>
)

export default pageModule({
  page: PlaceholderPage,
  controller: (args: unknown) => new PlaceholderController(args),
})
