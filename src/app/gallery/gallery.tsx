/*
 * Shows the sections found in the folder on one page, under a bar of buttons for theme and
 * language. Each section's code is loaded only when it is drawn, and a section named by "only" is
 * drawn alone.
 */
import type { ComponentType } from 'preact'
import { useEffect, useErrorBoundary, useState } from 'preact/hooks'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { VarnelTheme } from '../../ui/theme/theme'
import styles from './gallery.module.css'

// One file a section; a new file in that folder is all it takes.
const sections = Object.entries(import.meta.glob<{ default: ComponentType }>('./sections/*.tsx')).map(
  ([path, load]) => ({ name: path.replace(/^.*\/|\.tsx$/g, ''), load }),
)

const themes = ['light', 'dark'] as const
export const languages = ['zh-Hans', 'zh-Hant', 'en', 'th', 'ar']

export function Gallery({ only }: { only: string | null }) {
  const i18n = find(i18nService)
  // Starts from the theme already set on the document. This copy in state is what redraws the
  // buttons, so a click has to set both.
  const [theme, setTheme] = useState(document.documentElement.dataset.theme)
  return (
    <div class={styles.scroller}>
      <header class={styles.bar}>
        {themes.map((it) => (
          <button
            type="button"
            key={it}
            data-on={it === theme}
            onClick={() => {
              VarnelTheme.use(it)
              setTheme(it)
            }}
          >
            {it}
          </button>
        ))}
        {languages.map((it) => (
          <button type="button" key={it} data-on={it === i18n.localeTag.value} onClick={() => void i18n.useLocale(it)}>
            {it}
          </button>
        ))}
      </header>
      <main class={styles.page}>
        {sections
          .filter(({ name }) => only === null || name === only)
          .map(({ name, load }) => (
            <section key={name} id={name}>
              <h2 class={styles.title}>{name}</h2>
              <Loaded load={load} />
            </section>
          ))}
      </main>
    </div>
  )
}

/** A section that fails says so and leaves the others standing. */
function Loaded({ load }: { load: () => Promise<{ default: ComponentType }> }) {
  const [file, setFile] = useState<{ default: ComponentType } | null>(null)
  // A failed import arrives as a rejected promise, which the error boundary doesn't see; it
  // catches only what is thrown while the section renders. Hence two separate errors.
  const [loadError, setLoadError] = useState<unknown>(null)
  const [error] = useErrorBoundary((thrown) => console.error(thrown))
  useEffect(() => {
    // The empty list of dependencies loads the module once for each mount, though the parent may
    // render again on a change of theme or language.
    load().then(setFile, setLoadError)
  }, [])
  if (error || loadError) return <pre class={styles.error}>{String(error ?? loadError)}</pre>
  // Until the module arrives this is null, and only the heading shows.
  return file && <file.default />
}
