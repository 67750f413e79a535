/*
 * Draws two centred terms with a line between them, whose length is measured from the laid out
 * terms.
 */
import { useMemo } from 'preact/hooks'
import { measureTexts } from '../layout/text-layout'
import { TypesetText } from '../layout/typeset-text'
import { readerRuleBand } from '../pagination/blocks/source-block'
import type { ReaderSourceSetting } from '../pagination/blocks/source-setting'
import styles from './source-block.module.css'

interface FractionProps {
  readonly setting: ReaderSourceSetting
  readonly over: string
  readonly under: string
}

/** One term above another, and between them a line as long as the longer of the two. */
export function Fraction({ setting, over, under }: FractionProps) {
  const terms = [over, under].map((text) => setting.paragraph([{ text }], setting.width))
  // `terms` is a new array in each render, so the memo depends on what the terms are made from
  // instead. Terms 40 and 65 pixels wide give a line of 65.
  const length = useMemo(
    () => measureTexts(setting.layout, terms, (texts) => Math.max(...texts.map(({ width }) => width))),
    [setting, over, under],
  )
  // The order follows the array above: `over` first, then `under`.
  const [first, second] = terms
  return (
    <>
      <TypesetText paragraph={{ ...first!, align: 'center' }} />
      <hr class={styles.rule} style={{ width: `${length}px`, height: `${readerRuleBand}px` }} />
      <TypesetText paragraph={{ ...second!, align: 'center' }} />
    </>
  )
}
