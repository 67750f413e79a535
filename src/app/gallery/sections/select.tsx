import { useState } from 'preact/hooks'
import { VarnelOptionList } from '../../../ui/controls/varnel-option-list'
import { VarnelSelect } from '../../../ui/select/varnel-select'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function Select() {
  const { words, sentence, short } = useSample()
  const [place, setPlace] = useState<number | null>(0)
  const [option, setOption] = useState(2)
  const select = { itemLabel: (item: number) => `${words[item % 5]}${item > 4 ? ` ${item}` : ''}`, onChanged: setPlace }
  return (
    <Stack>
      <Row name="field">
        <div style={{ width: '160px' }}>
          <VarnelSelect {...select} look="field" items={[0, 1, 2]} value={place} semanticLabel={short} />
        </div>
        <div style={{ width: '160px' }}>
          <VarnelSelect {...select} look="field" items={[0, 1, 2, 3, 4, 5, 6]} value={null} />
        </div>
      </Row>
      <Row name="text">
        <VarnelSelect {...select} look="text" items={[0, 1, 2, 3, 4]} value={place} />
      </Row>
      <VarnelOptionList
        selected={option}
        onSelected={setOption}
        options={words.map((label, value) => ({ label, value, description: value === 2 ? sentence : null }))}
      />
      <Row name="near the edge it drops up">
        <VarnelSelect {...select} look="text" items={[0, 1, 2, 3, 4]} value={place} />
      </Row>
    </Stack>
  )
}
