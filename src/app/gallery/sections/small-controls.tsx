import { useState } from 'preact/hooks'
import { VarnelBadge } from '../../../ui/controls/varnel-badge'
import { VarnelSwitch } from '../../../ui/controls/varnel-switch'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelToggle } from '../../../ui/controls/varnel-toggle'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function SmallControls() {
  const { short, words, label } = useSample()
  const [isOn, setOn] = useState(true)
  const [word, setWord] = useState(words[0])
  return (
    <Stack>
      <Row name="tags">
        <VarnelTag label={short} />
        <VarnelTag label={short} muted />
      </Row>
      <Row name="tags to pick">
        {words.map((it) => (
          <VarnelTag key={it} label={it} selected={it === word} onTap={() => setWord(it)} />
        ))}
      </Row>
      <Row name="tags on a picture">
        <div
          style={{
            padding: '16px',
            background: 'linear-gradient(120deg, #8fb3a8, #d9a06a)',
            display: 'flex',
            gap: '8px',
          }}
        >
          <VarnelTag label={short} scrimOpacity={0.2} />
          <VarnelTag label={label} scrimOpacity={0.2} icon="flame" />
        </div>
      </Row>
      <Row name="switch">
        <VarnelSwitch value={isOn} onChanged={setOn} semanticLabel={short} />
        <VarnelSwitch value={!isOn} onChanged={(it) => setOn(!it)} semanticLabel={short} />
        <VarnelSwitch value semanticLabel={short} />
        <VarnelSwitch value={false} semanticLabel={short} />
      </Row>
      <Row name="toggle">
        <VarnelToggle value={isOn} onChanged={setOn} semanticLabel={short} />
        <VarnelToggle value={!isOn} onChanged={(it) => setOn(!it)} semanticLabel={short} />
        <VarnelToggle value semanticLabel={short} />
        <VarnelToggle value={false} semanticLabel={short} />
      </Row>
      <Row name="badge">
        <VarnelBadge />
        <VarnelBadge text="3" />
        <VarnelBadge text="12" />
        <VarnelBadge text="1.2K" />
      </Row>
    </Stack>
  )
}
