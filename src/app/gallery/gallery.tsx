import type { ComponentType } from 'preact'
import { useErrorBoundary } from 'preact/hooks'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { VarnelTheme } from '../../ui/theme/theme'
import styles from './gallery.module.css'

// One file a section; a new file in that folder is all it takes.
const files = import.meta.glob<{ default: ComponentType }>('./sections/*.tsx', { eager: true })
const sections = Object.entries(files).map(([path, file]) => ({
  name: path.replace(/^.*\/|\.tsx$/g, ''),
  Content: file.default,
}))

const themes = ['light', 'dark'] as const
const languages = ['zh-Hans', 'zh-Hant', 'en', 'th', 'ar']

export function Gallery({ only }: { only: string | null }) {
  const i18n = find(i18nService)
  const theme = document.documentElement.dataset.theme
  return (
    <>
      <header class={styles.bar}>
        {themes.map((it) => (
          <button type="button" key={it} data-on={it === theme} onClick={() => VarnelTheme.use(it)}>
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
          .map(({ name, Content }) => (
            <section key={name} id={name}>
              <h2 class={styles.title}>{name}</h2>
              <Guarded Content={Content} />
            </section>
          ))}
      </main>
    </>
  )
}

/** A section that fails says so and leaves the others standing. */
function Guarded({ Content }: { Content: ComponentType }) {
  const [error] = useErrorBoundary((thrown) => console.error(thrown))
  return error ? <pre>{String(error)}</pre> : <Content />
}
