import type { ComponentChildren, Ref } from 'preact'
import { closeKeyboard } from '../../platform/screen'
import styles from './comment-scroller.module.css'

interface CommentScrollerProps {
  readonly scroller?: Ref<HTMLDivElement>
  readonly children: ComponentChildren
}

/** Comments above the place to write. A tap between them closes the keyboard, and so does a drag, to show more of them. */
export const CommentScroller = ({ scroller, children }: CommentScrollerProps) => (
  <div ref={scroller} class={styles.scroller} tabIndex={-1} onTouchMove={closeKeyboard}>
    {children}
  </div>
)
