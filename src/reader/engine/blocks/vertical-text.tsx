import { useContext, useLayoutEffect, useRef } from 'preact/hooks'
import { graphemesOf } from '../../../core/graphemes'
import { TextAudience } from '../layout/text-audience'
import { textCss } from '../layout/text-css'
import { readerWarichuText } from '../typography/warichu'
import { readerVerticalCellSize } from './source-block-height'
import type { ReaderSourceSetting } from './source-setting'
import { VerticalCells } from './vertical-cells'
import styles from './vertical-text.module.css'
import type { ReaderVerticalCell } from './vertical-text-layout'

interface VerticalTextProps {
  readonly setting: ReaderSourceSetting
  readonly columns: readonly (readonly ReaderVerticalCell[])[]
}

/** Text from top to bottom, character by character in squares; its columns follow each other from the right. */
export function VerticalText({ setting, columns }: VerticalTextProps) {
  const { block, sourceLayout, style, textScale } = setting
  const notes = block.inlineStyles.flatMap(({ kind, value }) => (kind === 'warichu' && value !== null ? [value] : []))
  const size = `${readerVerticalCellSize(setting)}px`
  const root = useRef<HTMLDivElement>(null)
  const tell = useContext(TextAudience)
  useLayoutEffect(() => {
    const cells = root.current!.querySelectorAll(`.${styles.cell}`)
    tell?.(new VerticalCells(root.current!, block.blockText, columns.flat(), Array.from(cells)))
  }, [columns])
  const isFromLeft = sourceLayout?.direction === 'vertical-lr'
  return (
    <div
      ref={root}
      class={isFromLeft ? `${styles.columns} ${styles.fromLeft}` : styles.columns}
      style={textCss(style, textScale)}
      lang={style.locale}
      role="img"
      aria-label={[block.blockText, ...notes].join('\n')}
    >
      {columns.map((column, at) => (
        <div key={at} style={{ width: size }}>
          {column.map((cell, index) => (
            <div key={index} class={styles.cell} style={{ width: size, height: size }}>
              {cell.isNote ? (
                <Note note={cell.text} />
              ) : (
                <span class={cell.isHorizontal ? styles.combined : undefined}>{cell.text}</span>
              )}
            </div>
          ))}
        </div>
      ))}
    </div>
  )
}

/** Two small columns, as long as fits. */
function Note({ note }: { readonly note: string }) {
  const text = readerWarichuText(note).replaceAll('／', '')
  const longest = Math.max(...text.split('\n').map((line) => graphemesOf(line).length))
  return (
    <span class={styles.note} style={{ fontSize: `${Math.min(0.65, 1.4 / longest)}em` }}>
      {text}
    </span>
  )
}
