import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

const sizes = ['display', 'text1', 'text2', 'text3', 'text4', 'text5', 'text6']

export default function Type() {
  const { title, sentence } = useSample()
  return (
    <Stack>
      {['serif', 'ui'].flatMap((surface) =>
        sizes.map((size) => (
          <Row key={surface + size} name={`${surface} ${size}`}>
            <p style={{ font: `${size.length > 5 ? 400 : 500} var(--${surface}-${size})` }}>
              {size === 'display' || size === 'text1' ? title : sentence}
            </p>
          </Row>
        )),
      )}
    </Stack>
  )
}
