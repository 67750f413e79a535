import { useLayoutEffect } from 'preact/hooks'
import { navigator } from '../../navigation/navigator'
import { paintSystemBars } from '../../platform/system-bars'
import { VarnelTheme } from '../../ui/theme/theme'
import { ReaderPalette } from '../look/reader-palette'
import type { BookReader } from '../session/book-reader'

/**
 * Sheets over the reader are as light or dark as its page, and the device's bars have its colour: whoever reads at night
 * in an app that is light by day must not be dazzled.
 */
export function useReaderSurroundings(reader: BookReader, palette: ReaderPalette): void {
  const isInFront = navigator.topPage.value?.controller === reader
  const isDark = ReaderPalette.isDark(palette)
  const bars = reader.panels.isChromeVisible.value ? palette.panel : palette.background

  useLayoutEffect(() => {
    if (!isInFront) return
    const { style } = document.documentElement
    style.setProperty('--scheme-of-sheets', isDark ? 'dark' : 'light')
    return () => style.removeProperty('--scheme-of-sheets')
  }, [isInFront, isDark])

  useLayoutEffect(() => {
    if (!isInFront) return
    paintSystemBars(bars)
    return VarnelTheme.paintBars
  }, [isInFront, bars])
}
