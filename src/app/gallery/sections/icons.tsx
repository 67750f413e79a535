/*
 * Draws the icons of the drawing table in two states at three sizes, which makes six rows, and
 * then in a single colour.
 */
import { iconDrawings } from '../../../ui/icons/icon-drawings'
import { VarnelIcon, type VarnelIconName } from '../../../ui/icons/varnel-icon'
import { Row, Stack } from '../specimen'

/**
 * Taken from the table itself, so a new drawing appears here unasked. The cast is needed because
 * Object.keys returns plain strings.
 */
const names = Object.keys(iconDrawings) as VarnelIconName[]

export default function Icons() {
  return (
    <Stack>
      {(['defaultState', 'active'] as const).flatMap((state) =>
        [16, 20, 24].map((size) => (
          <Row key={state + size} name={`${state} ${size}`}>
            {names.map((name) => (
              <span key={name} title={name}>
                <VarnelIcon name={name} state={state} size={size} />
              </span>
            ))}
          </Row>
        )),
      )}
      <Row name="one colour">
        {names.map((name) => (
          <VarnelIcon key={name} name={name} state="active" size={20} color="var(--text-tertiary)" />
        ))}
      </Row>
    </Stack>
  )
}
