import { ArrowUpRight } from '../../../ui/drawings/arrow-up-right'
import { CreateMark } from '../../../ui/drawings/create-mark'
import { iconDrawings } from '../../../ui/icons/icon-drawings'
import { VarnelIcon, type VarnelIconName } from '../../../ui/icons/varnel-icon'
import { Row, Stack } from '../specimen'

const sizes = [16, 20, 24]

export default function Icons() {
  return (
    <Stack>
      {(Object.keys(iconDrawings) as VarnelIconName[]).map((name) => (
        <Row key={name} name={name}>
          {(['defaultState', 'active'] as const).map((state) =>
            sizes.map((size) => <VarnelIcon key={size} name={name} state={state} size={size} />),
          )}
          <VarnelIcon name={name} state="active" size={24} color="var(--text-tertiary)" />
        </Row>
      ))}
      <Row name="drawings">
        <CreateMark />
        <ArrowUpRight />
      </Row>
    </Stack>
  )
}
