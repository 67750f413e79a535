/*
 * Renders the switch and the toggle and checks what both take from `OnOff`: a tap reports the
 * opposite value, and without `onChanged` nothing.
 */
import { render } from 'preact'
import { afterEach, expect, it, vi } from 'vitest'
import '../theme/theme'
import { VarnelSwitch } from './varnel-switch'
import { VarnelToggle } from './varnel-toggle'

const host = document.body.appendChild(document.createElement('div'))
const control = () => host.querySelector('button')!
afterEach(() => render(null, host))

it.each([VarnelSwitch, VarnelToggle])(
  'tells the other value when it is tapped, and nothing while disabled',
  (Control) => {
    const onChanged = vi.fn()
    for (const value of [false, true]) {
      // Updates the same button in place; the control keeps no value of its own.
      render(<Control value={value} onChanged={onChanged} semanticLabel="Sounds" />, host)
      expect(control().ariaChecked).toBe(`${value}`)
      control().click()
      expect(onChanged).toHaveBeenLastCalledWith(!value)
    }
    render(<Control value semanticLabel="Sounds" />, host)
    control().click()
    // One call for each value in the loop; the disabled click adds none.
    expect(onChanged).toHaveBeenCalledTimes(2)
  },
)
