import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import { LazyList } from '../lists/lazy-list'
import { type MarkdownBlock, markdownBlocks, markdownRuns } from './markdown-blocks'
import styles from './varnel-markdown.module.css'

export interface VarnelMarkdownProps {
  readonly source: string
  /** Moves in the first line of each paragraph, by so many characters. */
  readonly paragraphIndentEm: number
  /** Draws a picture. Where it returns null, the line shows as it was written. */
  readonly imageBuilder: (url: string, alt: string) => ComponentChildren
}

/** An author's text as it will be read. It is never parsed as HTML, so nothing in it can run. */
export function VarnelMarkdown({ source, paragraphIndentEm, imageBuilder }: VarnelMarkdownProps) {
  const blocks = useMemo(() => markdownBlocks(source), [source])
  return (
    <div class={styles.markdown} style={{ '--indent': `${paragraphIndentEm}em` }}>
      {/* A chapter may have thousands of paragraphs. */}
      <LazyList
        count={blocks.length}
        gap={20}
        rowsAtFirst={24}
        row={(index) => (
          <div key={index} class={styles.block}>
            <Block block={blocks[index]!} imageBuilder={imageBuilder} />
          </div>
        )}
      />
    </div>
  )
}

interface BlockProps extends Pick<VarnelMarkdownProps, 'imageBuilder'> {
  readonly block: MarkdownBlock
}

function Block({ block, imageBuilder }: BlockProps) {
  switch (block.kind) {
    case 'rule':
      return <hr class={styles.rule} />
    case 'heading':
      return <Heading level={block.level} text={block.text} />
    case 'paragraph':
      return <Paragraph text={block.text} />
    case 'quote':
      return (
        <blockquote class={styles.quote} dir="auto">
          <Runs text={block.lines.join('\n')} />
        </blockquote>
      )
    case 'list':
      return <List {...block} />
    case 'image':
      return <>{imageBuilder(block.url, block.alt) ?? <Paragraph text={block.sourceLine} />}</>
  }
}

function Heading({ level, text }: { level: number; text: string }) {
  const Tag = `h${level}` as 'h1'
  return (
    <Tag class={styles.heading} data-level={level} dir="auto">
      <Runs text={text} />
    </Tag>
  )
}

const Paragraph = ({ text }: { text: string }) => (
  <p class={styles.paragraph} dir="auto">
    <Runs text={text} />
  </p>
)

function List({ ordered, start, items }: Extract<MarkdownBlock, { kind: 'list' }>) {
  const Tag = ordered ? 'ol' : 'ul'
  return (
    <Tag class={styles.list} style={{ '--digits': ordered ? String(start + items.length - 1).length : 1 }}>
      {items.map((item, index) => (
        <li key={index} class={styles.item} dir="auto">
          <span class={styles.marker}>{ordered ? `${start + index}.` : '•'}</span>
          <span class={styles.itemText}>
            <Runs text={item} />
          </span>
        </li>
      ))}
    </Tag>
  )
}

const tags = { bold: 'strong', emphasis: 'em', code: 'code' } as const

const Runs = ({ text }: { text: string }) =>
  markdownRuns(text).map((run) => {
    if (run.style === 'plain') return run.text
    const Tag = tags[run.style]
    return <Tag>{run.text}</Tag>
  })
