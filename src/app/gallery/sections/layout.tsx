/*
 * Renders the layout components one below the other: containers, list rows, a list card, a group
 * of setting rows, a stats card and quote cards. The same few sample texts are handed to different
 * slots, with the long sentence in places that usually hold a short title or value, so wrapping
 * and clipping can be compared. Only the switch keeps state; the other controls get a handler that
 * does nothing.
 */
import { useState } from 'preact/hooks'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelSwitch } from '../../../ui/controls/varnel-switch'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelLanguageChip } from '../../../ui/language/varnel-language-chip'
import { VarnelContainer } from '../../../ui/layout/varnel-container'
import { VarnelListCard } from '../../../ui/layout/varnel-list-card'
import { VarnelListRow } from '../../../ui/layout/varnel-list-row'
import { VarnelQuoteCard } from '../../../ui/layout/varnel-quote-card'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelStatsCard } from '../../../ui/layout/varnel-stats-card'
import { coverPicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function Layout() {
  // Entries 0 to 4 of words are used below, so the sample needs at least five. The stats labels
  // assert this with an exclamation mark, while the other uses pass the entry on as it is.
  const { title, sentence, person, short, label, words } = useSample()
  // Drives the switch inside the third setting row, which hands its new value straight to setOn.
  const [isOn, setOn] = useState(true)
  // Rows and cards get this so that they have a tap handler at all. The disabled setting row gets
  // it too, so there the enabled flag makes the difference and not a missing handler.
  const open = () => {}
  return (
    <Stack>
      <VarnelContainer>{sentence}</VarnelContainer>
      <Row name="container with a maximal width">
        <VarnelContainer maxWidth={200} background="linear-gradient(var(--accent-soft), var(--surface))" line={null}>
          {short}
        </VarnelContainer>
      </Row>
      <VarnelListRow
        leading={<VarnelBookCover imageUrl={coverPicture(1)} width={56} />}
        title={title}
        subtitle={person}
        languageChip={<VarnelLanguageChip language="ja" />}
        caption={words[4]}
        onTap={open}
      />
      <VarnelListRow
        leading={<VarnelBookCover imageUrl={coverPicture(3)} width={56} />}
        prefix={<b style={{ width: '20px', 'text-align': 'center' }}>2</b>}
        title={sentence}
        subtitle={sentence}
        onTap={open}
      />
      <VarnelListCard semanticLabel={title} onTap={open}>
        <p style={{ font: '500 var(--serif-text4)' }}>{title}</p>
        <p style={{ font: '400 var(--ui-text5)', color: 'var(--text-secondary)' }}>{sentence}</p>
      </VarnelListCard>
      <VarnelSettingGroup title={short}>
        <VarnelSettingRow title={label} value={words[2]} onTap={open} />
        <VarnelSettingRow title={label} subtitle={sentence} minHeight={72} value={sentence} onTap={open} />
        <VarnelSettingRow
          title={short}
          subtitle={title}
          trailing={<VarnelSwitch value={isOn} onChanged={setOn} semanticLabel={short} />}
        />
        <VarnelSettingRow
          title={short}
          onTap={open}
          trailing={<VarnelButton label={words[0]} size="small" variant="neutral" onPressed={open} />}
        />
        <VarnelSettingRow title={label} subtitle={title} value={words[1]} enabled={false} onTap={open} />
        <VarnelSettingRow title={title} tone="danger" onTap={open} />
      </VarnelSettingGroup>
      <VarnelSettingRow title={label} value={words[3]} onTap={open} />
      <VarnelStatsCard
        items={[
          { value: '128', label: words[0]! },
          { value: '3.4K', label: words[2]! },
          { value: '12', label: words[4]! },
        ]}
      />
      <VarnelQuoteCard quote={sentence} signature={person} source={title} />
      <VarnelQuoteCard quote={sentence.repeat(3)} maxLines={2} source={title} />
    </Stack>
  )
}
