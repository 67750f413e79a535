import { useEffect } from 'preact/hooks'
import { usePageStandIns } from '../page-stand-ins'
import type { TabPage } from './tab-page'

/** A tab's page, or what stands in for it until it has come. */
export function TabContent({ tab }: { readonly tab: TabPage }) {
  const { loading, failed } = usePageStandIns()
  const open = tab.current.value
  const trouble = tab.trouble.value
  useEffect(() => open?.controller.markShown(), [open])
  const shown = open ? <open.page controller={open.controller} /> : loading
  return <>{trouble ? failed(trouble) : shown}</>
}
