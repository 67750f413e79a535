import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelImageViewer } from '../../../ui/viewer/varnel-image-viewer'
import { coverPicture, widePicture } from '../pictures'
import { Row, Stack } from '../specimen'

const fittedPicture = (address: string) => (
  <img src={address} alt="" draggable={false} style={{ width: '100%', height: '100%', objectFit: 'contain' }} />
)

export default function Viewer() {
  const images = [widePicture, coverPicture(1), coverPicture(2)]
  return (
    <Stack>
      <Row name="image viewer">
        <VarnelButton
          label="3"
          variant="bordered"
          size="small"
          onPressed={() => void VarnelImageViewer.show(images, 0, fittedPicture)}
        />
        <VarnelButton
          label="1"
          variant="bordered"
          size="small"
          onPressed={() => void VarnelImageViewer.show([widePicture], 0, fittedPicture)}
        />
      </Row>
    </Stack>
  )
}
