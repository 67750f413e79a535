import type { ComponentChildren } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { readerNoteCardSpace } from '../pagination/note-card-height'
import styles from './note-card.module.css'

const { sides, ends, gap } = readerNoteCardSpace
const space = { padding: `${ends}px ${sides}px`, gap: `${gap}px` }

interface NoteCardProps {
  /** A card afloat scrolls when it finds less room than it needs; one between paragraphs is as tall as its content. */
  readonly scrollable?: boolean
  readonly children: ComponentChildren
  readonly 'data-key'?: string
}

/** The surface of every note. */
export function NoteCard({ scrollable, children, 'data-key': key }: NoteCardProps) {
  const lines = (
    <div class={styles.lines} style={space}>
      {children}
    </div>
  )
  return (
    <div class={styles.card} data-key={key}>
      {scrollable ? <NoteScroll>{lines}</NoteScroll> : lines}
    </div>
  )
}

/** One line: what kind of note it is, and on which words. */
export const NoteTitle = ({ label, title }: { readonly label: string; readonly title: string }) => (
  <p class={styles.title}>
    {label} {title}
  </p>
)

/** Where the words come from, or what they became. */
export const NoteOrigin = ({ children }: { readonly children: string }) => <p class={styles.origin}>{children}</p>

export const NoteText = ({ children }: { readonly children: string }) => <p class={styles.text}>{children}</p>

/** Scrolls what doesn't fit. The thumb always shows then: phones hide theirs, and the text would seem to end there. */
function NoteScroll({ children }: { readonly children: ComponentChildren }) {
  const scroller = useRef<HTMLDivElement>(null)
  const thumb = useRef<HTMLSpanElement>(null)

  const place = () => {
    const { clientHeight, scrollHeight, scrollTop } = scroller.current!
    const { style } = thumb.current!
    style.display = scrollHeight > clientHeight + 1 ? 'block' : 'none'
    style.insetBlockStart = `${(scrollTop / scrollHeight) * 100}%`
    style.height = `${(clientHeight / scrollHeight) * 100}%`
  }

  useLayoutEffect(() => {
    const observer = new ResizeObserver(place)
    observer.observe(scroller.current!)
    observer.observe(scroller.current!.firstElementChild!)
    return () => observer.disconnect()
  }, [])

  return (
    <>
      <div ref={scroller} class={styles.scroller} onScroll={place}>
        {children}
      </div>
      <span class={styles.track}>
        <span ref={thumb} class={styles.thumb} />
      </span>
    </>
  )
}
