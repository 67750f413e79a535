import type { ComponentChildren } from 'preact'
import { readerNoteCardSpace } from '../pagination/note-card-height'
import styles from './note-card.module.css'
import { NoteScroll } from './note-scroll'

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
