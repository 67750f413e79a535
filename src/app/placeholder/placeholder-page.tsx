import type { PageProps } from '../../navigation/route'
import type { PlaceholderController } from './placeholder-controller'
import styles from './placeholder-page.module.css'

/**
 * Stands in for a page that is not built yet: tells what it was opened with and leads on to every other route,
 * and to a report as pages do that show what readers wrote.
 */
export function PlaceholderPage({ controller }: PageProps<PlaceholderController>) {
  const { name, number, input, routeNames } = controller
  return (
    <main class={styles.page} data-key="placeholder">
      <button type="button" onClick={controller.back} data-key="placeholder-back">
        ←
      </button>
      <button type="button" onClick={controller.report} data-key="placeholder-report">
        ⚑
      </button>
      <h1 data-key="placeholder-name">{name}</h1>
      <p data-key="placeholder-number">{number}</p>
      <pre data-key="placeholder-input">{JSON.stringify(input, null, 2)}</pre>
      <ul>
        {routeNames.map((route) => (
          <li key={route}>
            <button type="button" onClick={() => controller.open(route)} data-key={`open:${route}`}>
              {route}
            </button>
          </li>
        ))}
      </ul>
    </main>
  )
}
