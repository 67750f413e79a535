import { useState } from 'preact/hooks'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import { VarnelViewSwitchRow } from '../../../ui/tabs/varnel-view-switch-row'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function Tabs() {
  const { words, short, title } = useSample()
  const [index, setIndex] = useState(0)
  const counted = words.map((label, place) => ({ label, trailing: place % 2 ? undefined : `${place * 7 + 3}` }))
  const three = { items: words.slice(0, 3), index: Math.min(index, 2) }
  return (
    <Stack>
      <Row name="segmented">
        <div style={{ width: '100%' }}>
          <VarnelTabs look="segmented" {...three} onChanged={setIndex} />
        </div>
        <VarnelTabs look="segmented" {...three} size="dense" onChanged={setIndex} />
        <VarnelTabs look="segmented" {...three} size="dense" />
        <VarnelTabs look="segmented" items={[short]} index={0} size="dense" onChanged={setIndex} />
      </Row>
      <Row name="plain">
        <VarnelTabs look="plain" items={words} index={index} onChanged={setIndex} />
      </Row>
      <div>
        <VarnelTabs look="title" items={[...counted, title]} index={index} onChanged={setIndex} />
      </div>
      <div>
        <VarnelTabs look="section" items={[...counted, title]} index={index} onChanged={setIndex} />
      </div>
      <VarnelViewSwitchRow labels={words.slice(0, 3)} index={three.index} onChanged={setIndex} />
    </Stack>
  )
}
