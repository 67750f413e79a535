/*
 * Shows the glass top bar with sample text inside it and below it, on a striped ground that fills
 * the section.
 */
import { VarnelGlassTopBar } from '../../../ui/glass/varnel-glass-top-bar'
import { useSample } from '../sample'

/**
 * One period is 60px: 12px of accent, 12px of text colour and 36px of fill.
 */
const stripes =
  'repeating-linear-gradient(45deg, var(--accent) 0 12px, var(--text-primary) 12px 24px, var(--fill) 24px 60px)'

/** Over something busy, which is what frost is for. */
export default function Glass() {
  const { label, words, sentence } = useSample()
  return (
    <div style={{ margin: '0 -20px', padding: VarnelGlassTopBar.floatingPadding, background: stripes }}>
      <VarnelGlassTopBar
        searchLabel={label}
        onSearch={() => {}}
        notificationsLabel={label}
        onNotifications={() => {}}
        unreadCount={1200}
      >
        <p style={{ padding: '13px 20px' }}>{words.slice(0, 2).join('  ')}</p>
      </VarnelGlassTopBar>
      <p>{sentence}</p>
    </div>
  )
}
