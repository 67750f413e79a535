import { useEffect, useState } from 'preact/hooks'
import { loadTextAsset } from '../../../platform/text-asset'
import { VarnelFormatText } from '../../../text/format-text'
import type { TextGroup } from '../../../text/texts'
import styles from './texts.module.css'

const tags = ['zh-Hans', 'en']

const modules = import.meta.glob<Record<string, unknown>>('../../../text/groups/**/*-text.ts', { eager: true })
const isGroup = (it: unknown): it is TextGroup => typeof it === 'function' && 'wanted' in it
const groups = [VarnelFormatText, ...Object.values(modules).flatMap(Object.values).filter(isGroup)]

/** A text in one language; the forms of a plural under each other. */
function wording(tree: unknown, key: string): string {
  const found = key.split('.').reduce<unknown>((node, name) => (node as Record<string, unknown>)?.[name], tree)
  return typeof found === 'object' && found !== null ? Object.values(found).join('\n') : String(found ?? '')
}

/** Every text of the app with its wordings side by side, for whoever reads them as one piece. */
export default function Texts() {
  const [catalogs, setCatalogs] = useState<readonly unknown[]>([])
  useEffect(() => {
    const load = async (tag: string) => JSON.parse(await loadTextAsset(`assets/i18n/${tag}.json`))
    void Promise.all(tags.map(load)).then(setCatalogs)
  }, [])
  return (
    <table class={styles.texts}>
      {groups.map((group) => (
        <tbody key={group.path}>
          <tr>
            <th colSpan={3}>{group.path}</th>
          </tr>
          {group.wanted
            .filter(({ key }) => !key.endsWith('*'))
            .map(({ key }) => (
              <tr key={key}>
                <td>{key.slice(group.path.length + 1)}</td>
                {catalogs.map((catalog, index) => (
                  <td key={tags[index]} lang={tags[index]}>
                    {wording(catalog, key)}
                  </td>
                ))}
              </tr>
            ))}
        </tbody>
      ))}
    </table>
  )
}
