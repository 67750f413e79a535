/*
 * Shows the bars that frame a page: app bars, the offline banner, the bottom navigation and the
 * links to policies. Just the bottom navigation reacts here: its callbacks write a signal that is
 * read again while drawing, so a tap moves the selection without going to another page.
 */
import { signal } from '@preact/signals'
import { VarnelPolicyLinks } from '../../../common/legal/varnel-policy-links'
import { VarnelAppBar } from '../../../ui/bars/varnel-app-bar'
import {
  VarnelBottomNavigationBar,
  type VarnelBottomNavigationDestination,
} from '../../../ui/bars/varnel-bottom-navigation-bar'
import { VarnelOfflineBanner } from '../../../ui/bars/varnel-offline-banner'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/**
 * Lives outside the component, so the selection outlasts a redraw or a visit to another section.
 * Null means that no destination is selected.
 */
const current = signal<VarnelBottomNavigationDestination | null>('home')

export default function Bars() {
  const { title, sentence, label, short, words } = useSample()
  // The words serve as labels by position alone: in English home reads "All" and explore
  // "Ongoing". The fifth word is left over. The cast promises four strings, so each language needs
  // at least that many.
  const [home, explore, library, profile] = words as [string, string, string, string]
  return (
    <Stack>
      <Row name="app bar">
        <div style={{ flex: '1 0 100%' }}>
          <VarnelAppBar title={title} backLabel={label} />
          <VarnelAppBar
            title={title}
            backLabel={label}
            actions={<VarnelButton leadingIcon="more" semanticLabel={label} onPressed={() => {}} variant="plain" />}
          />
          <VarnelAppBar title={sentence} backLabel={label} actions={<VarnelButton label={short} size="small" />} />
          <VarnelAppBar title={title} showBack={false} />
        </div>
      </Row>
      <Row name="offline">
        <div style={{ width: '100%' }}>
          <VarnelOfflineBanner text={sentence} />
        </div>
      </Row>
      <Row name="bottom navigation">
        <div style={{ margin: '0 -20px', width: '100vw', flex: 'none' }}>
          <VarnelBottomNavigationBar
            current={current.value}
            labels={{ home, explore, library, profile, create: short }}
            onDestinationSelected={(destination) => {
              // Drawing reads this signal, so the write is enough to redraw the bar.
              current.value = destination
            }}
            onCreate={() => {
              // Creating is not one of the destinations, so the selection is cleared.
              current.value = null
            }}
          />
        </div>
      </Row>
      <Row name="policies">
        <div style={{ width: '100%' }}>
          <VarnelPolicyLinks />
        </div>
      </Row>
    </Stack>
  )
}
