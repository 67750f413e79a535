import type { ComponentChildren } from 'preact'
import { GuestSignInPrompt } from '../../../common/guest/guest-sign-in-prompt'
import { isGuest } from '../../../core/present-account'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderHighlightText } from '../../../text/groups/reader/highlight-text'
import { useText } from '../../../text/use-text'
import { VarnelSwitch } from '../../../ui/controls/varnel-switch'
import { VarnelContainer } from '../../../ui/layout/varnel-container'
import { VarnelSheetHeader } from '../../../ui/sheets/varnel-sheet-header'
import { VarnelTabs } from '../../../ui/tabs/varnel-tabs'
import { ReaderReadingOptions } from '../../look/reading-options'
import type { ReaderController } from '../../session/reader-controller'
import type { ReaderPanels } from '../../session/reader-panels'
import styles from './annotation-panel.module.css'
import { ReaderChapterNotes } from './chapter-notes'
import { ReaderHighlightNotes } from './highlight-notes'
import { ReaderTermList } from './term-list'

interface ReaderAnnotationPanelProps {
  readonly controller: ReaderController
}

/** What accompanies the chapter: notes on its world, the terms met so far, and the reader's own marks. */
export function ReaderAnnotationPanel({ controller }: ReaderAnnotationPanelProps) {
  const text = useText(VarnelReaderAnnotationText)
  const { notesTab } = useText(VarnelReaderHighlightText)
  const { panels, terms } = controller
  const tab = panels.annotationTab.value
  return (
    <div class={styles.panel}>
      <VarnelSheetHeader title={text.title} />
      <VarnelTabs
        look="segmented"
        items={[text.cultureTab, text.termsTab, notesTab]}
        index={tab}
        onChanged={panels.selectAnnotationTab}
        semanticLabel={text.title}
        data-key="reader-annotation-tabs"
      />
      {tab === 0 && <MentionDisplayCard panels={panels} />}
      {tab === 1 && <TermMarksCard panels={panels} />}
      <div key={tab} class={styles.list}>
        {tab === 0 && <ReaderChapterNotes controller={controller} />}
        {tab === 1 && (
          <ReaderTermList
            terms={terms.list.value}
            isLoading={terms.isLoading.value}
            hasFailed={!terms.isLoading.value && terms.failure.value !== null}
            onRetry={() => void terms.load()}
          />
        )}
        {tab === 2 && isGuest() && <GuestSignInPrompt kind="notes" compact />}
        {tab === 2 && !isGuest() && <ReaderHighlightNotes reader={controller} />}
      </div>
    </div>
  )
}

interface CardProps {
  readonly panels: ReaderPanels
}

function MentionDisplayCard({ panels }: CardProps) {
  const text = useText(VarnelReaderAnnotationText)
  const isInline = panels.annotationOptions.value.mentionDisplay === 'inlineCard'
  return (
    <SettingCard label={text.displayLabel} hint={isInline ? text.displayInlineHint : text.displayBubbleHint}>
      <VarnelTabs
        look="segmented"
        size="dense"
        items={[text.displayInline, text.displayBubble]}
        index={isInline ? 0 : 1}
        onChanged={(index) => panels.setMentionDisplay(index === 0 ? 'inlineCard' : 'bubble')}
        semanticLabel={text.displayLabel}
        data-key="reader-annotation-display"
      />
    </SettingCard>
  )
}

function TermMarksCard({ panels }: CardProps) {
  const text = useText(VarnelReaderAnnotationText)
  const options = panels.readingOptions.value
  return (
    <SettingCard label={text.termMarksLabel} hint={text.termMarksHint}>
      <VarnelSwitch
        value={options.showTermMarks}
        onChanged={(showTermMarks) => panels.setReadingOptions(ReaderReadingOptions.with(options, { showTermMarks }))}
        semanticLabel={text.termMarksLabel}
        data-key="reader-term-marks-switch"
      />
    </SettingCard>
  )
}

interface SettingCardProps {
  readonly label: string
  readonly hint: string
  readonly children: ComponentChildren
}

const SettingCard = ({ label, hint, children }: SettingCardProps) => (
  <VarnelContainer padding="12px">
    <div class={styles.setting}>
      <span class={styles.settingLabel}>{label}</span>
      {children}
    </div>
    <p class={styles.hint}>{hint}</p>
  </VarnelContainer>
)
