/*
 * Shows the button in each listed variant and then in its large size, with icons, long labels, and
 * without a handler. One loading flag is shared by the whole section: pressing a button sets it,
 * and a timer clears it again.
 */
import { useState } from 'preact/hooks'
import { VarnelButton, type VarnelButtonVariant } from '../../../ui/controls/varnel-button'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/**
 * The rows appear in this order. The type refuses a misspelt variant but doesn't notice one that
 * is missing from the list.
 */
const variants: VarnelButtonVariant[] = [
  'filled',
  'bordered',
  'danger',
  'ink',
  'neutral',
  'plain',
  'plainDanger',
  'plainQuiet',
]

export default function Buttons() {
  const { label, short, sentence } = useSample()
  // Passed to the first button of each variant row and to two of the large ones, so a single press
  // shows them all loading together.
  const [isLoading, setLoading] = useState(false)
  // Loading ends two seconds later, whatever was pressed; no real work stands behind it.
  const press = () => {
    setLoading(true)
    setTimeout(() => setLoading(false), 2000)
  }
  // The third button in a variant row has an icon and no visible label, so its name goes in as the
  // semantic label. The fourth has no handler, to show that state beside the others.
  return (
    <Stack>
      {variants.map((variant) => (
        <Row key={variant} name={variant}>
          <VarnelButton label={short} variant={variant} leadingIcon="bookmark" onPressed={press} loading={isLoading} />
          <VarnelButton label={short} variant={variant} size="small" trailingIcon="chevronRight" onPressed={press} />
          <VarnelButton semanticLabel={label} variant={variant} leadingIcon="share" onPressed={press} />
          <VarnelButton label={short} variant={variant} />
        </Row>
      ))}
      <Row name="large">
        <VarnelButton label={label} size="large" onPressed={press} loading={isLoading} />
        <VarnelButton label={label} size="large" variant="bordered" onPressed={press} />
        <VarnelButton label={label} size="large" variant="ink" withArrow onPressed={press} loading={isLoading} />
        <VarnelButton label={label} size="large" loading />
        <VarnelButton label={label} size="large" />
        <VarnelButton label={sentence} size="large" variant="neutral" onPressed={press} />
        <VarnelButton label={sentence} size="large" variant="danger" multiline onPressed={press} />
        <VarnelButton label={label} size="large" expand={false} onPressed={press} />
        <VarnelButton label={label} size="large" variant="plain" onPressed={press} />
      </Row>
    </Stack>
  )
}
