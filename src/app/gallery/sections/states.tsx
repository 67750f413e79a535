import { useState } from 'preact/hooks'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelProgressBar, VarnelReadingProgressBar } from '../../../ui/states/varnel-progress-bar'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { useSample } from '../sample'
import { Stack } from '../specimen'

export default function States() {
  const { sentence, label, title } = useSample()
  const [tries, setTries] = useState(1)
  return (
    <Stack>
      <VarnelSkeletonGroup>
        {[1, 2, 3].map((it) => (
          <div key={it} style={{ display: 'flex', gap: '16px', 'align-items': 'center', 'margin-bottom': '20px' }}>
            <VarnelSkeleton width={56} height={80} />
            <div style={{ display: 'grid', gap: '8px', flex: '1' }}>
              <VarnelSkeleton height={16} radius="var(--pill)" />
              <VarnelSkeleton width="60%" height={12} radius="var(--pill)" />
            </div>
          </div>
        ))}
      </VarnelSkeletonGroup>
      <div style={{ display: 'grid', gap: '12px' }}>
        {[0, 0.35, 1].map((it) => (
          <VarnelReadingProgressBar key={it} progress={it} color="var(--accent)" trackColor="var(--surface-sunken)" />
        ))}
        <VarnelProgressBar
          height={6}
          gap={4}
          segments={[
            { value: 50, color: 'var(--accent)' },
            { value: 30, color: 'var(--success)' },
            { value: 0, color: 'var(--danger)' },
            { value: 20, color: 'var(--warning)' },
          ]}
        />
      </div>
      {(['hills', 'moon', 'shelf', 'lamp', 'letter', 'quill'] as const).map((drawing) => (
        <VarnelPageState
          key={drawing}
          drawing={drawing}
          title={title}
          message={sentence}
          action={{ label: `${label} ${tries}`, onPress: () => setTries(tries + 1) }}
        />
      ))}
      <VarnelPageState compact title={sentence} action={{ label, onPress: () => {} }} />
      <VarnelPageState compact drawing="letter" title={title} message={sentence} />
    </Stack>
  )
}
