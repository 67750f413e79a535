/*
 * Renders the text input in its variants, one to a row, and ends with selectable text. Most inputs
 * are bound to a signal of the module, while hints and labels come from useSample.
 */
import { signal } from '@preact/signals'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelInputInlineAction } from '../../../ui/input/varnel-input-inline-action'
import { VarnelSelectableText } from '../../../ui/input/varnel-selectable-text'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/**
 * The signals are made once for the module, so their text outlasts a redraw or a remount of the
 * section.
 */
const empty = signal('')
const code = signal('')
const password = signal('open sesame')
/**
 * Two visible characters, but ten UTF-16 units: two for the face and eight for the joined family.
 * It shows what the counter takes for a character.
 */
const emoji = signal('😀👨‍👩‍👧')
/**
 * Eleven Han characters and a full stop. That passes maxHan of 10 while staying under maxLength of
 * 60, and passes the plain maxLength of 10 in the next row. Both rows share this signal.
 */
const long = signal('远处的船在雾里应了一声。')
const growing = signal('')
const fixed = signal('')
const plain = signal('')

export default function Input() {
  const { label, title, sentence, short } = useSample()
  return (
    <Stack>
      <Row name="one line, search">
        <VarnelInput
          text={empty}
          hint={title}
          leading={<VarnelIcon name="search" size={18} />}
          textInputAction="search"
        />
      </Row>
      <Row name="inline action, digits only">
        <VarnelInput
          text={code}
          hint="123456"
          digitsOnly
          maxInputLength={6}
          trailing={<VarnelInputInlineAction label={short} onPressed={() => {}} />}
        />
      </Row>
      <Row name="password">
        <VarnelInput text={password} hint={label} obscureText />
      </Row>
      <Row name="disabled">
        <VarnelInput text={signal(sentence)} hint={label} enabled={false} />
      </Row>
      <Row name="label and counter">
        <VarnelInput text={emoji} label={label} maxLength={20} />
      </Row>
      <Row name="too long, with a limit for Chinese">
        <VarnelInput text={long} label={label} maxLength={60} maxHan={10} />
      </Row>
      <Row name="too long, without label">
        <VarnelInput text={long} hint={label} maxLength={10} />
      </Row>
      <Row name="grows from two lines to five">
        <VarnelInput text={growing} hint={sentence} minLines={2} maxLines={5} maxLength={500} />
      </Row>
      <Row name="fixed height">
        <VarnelInput text={fixed} hint={sentence} height={132} />
      </Row>
      <Row name="plain">
        <VarnelInput text={plain} hint={sentence} maxLines={null} textStyle="500 var(--serif-text3)" plain />
      </Row>
      <Row name="selectable">
        <VarnelSelectableText>{sentence}</VarnelSelectableText>
      </Row>
    </Stack>
  )
}
