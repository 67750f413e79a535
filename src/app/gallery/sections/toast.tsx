import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { useSample } from '../sample'
import { Row } from '../specimen'

export default function Toast() {
  const { label, short, sentence } = useSample()
  return (
    <Row name="a new one takes the place of the old">
      <VarnelButton label={short} variant="neutral" onPressed={() => VarnelToast.show(label)} />
      <VarnelButton label={label} variant="neutral" onPressed={() => VarnelToast.show(sentence)} />
    </Row>
  )
}
