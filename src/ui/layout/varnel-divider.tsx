import styles from './varnel-divider.module.css'

export interface VarnelDividerProps {
  readonly axis?: 'horizontal' | 'vertical'
  readonly color?: string
}

export const VarnelDivider = ({ axis = 'horizontal', color }: VarnelDividerProps) => (
  <div class={styles[axis]} style={{ background: color }} aria-hidden="true" />
)
