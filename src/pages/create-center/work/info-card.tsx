import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelCreatorWorkDetailPageText } from '../../../text/groups/create-center/creator-work-detail-text'
import { textNow, useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import { VarnelTag } from '../../../ui/controls/varnel-tag'
import { VarnelInput } from '../../../ui/input/varnel-input'
import { VarnelSupportedLanguage } from '../../../ui/language/supported-language'
import { VarnelSettingGroup } from '../../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../../ui/sheets/varnel-sheet'
import type { CreatorWorkController } from './work-controller'
import { longestSummary, longestTitle } from './work-facts'
import styles from './work-page.module.css'

interface CardProps {
  readonly controller: CreatorWorkController
}

/** What the work says of itself. */
export function InfoCard({ controller: { core, facts } }: CardProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const canEdit = core.canEdit.value
  const work = core.work.value!
  const language = VarnelSupportedLanguage.fromLocale(facts.locale.value)
  const progress = text.serializationLabel(work.serializationStatus)
  return (
    <VarnelSettingGroup>
      <div class={styles.fields}>
        <VarnelInput
          text={facts.title}
          label={text.fieldTitle}
          hint={text.fieldTitleHint}
          maxLength={longestTitle}
          maxLines={3}
          textStyle="400 var(--serif-text4)"
          enabled={canEdit}
          data-key="creator-work-title-input"
        />
        <VarnelInput
          text={facts.summary}
          label={text.fieldSummary}
          hint={text.fieldSummaryHint}
          maxLength={longestSummary}
          minLines={2}
          maxLines={6}
          textStyle="400 var(--serif-text4)"
          enabled={canEdit}
          data-key="creator-work-summary-input"
        />
      </div>
      <VarnelSettingRow
        title={text.fieldLocale}
        value={language ? VarnelSupportedLanguage.label(language) : text.fieldLocaleUnset}
        onTap={canEdit ? () => void chooseLanguage(facts.locale) : undefined}
        data-key="creator-work-language"
      />
      {work.tags.length > 0 && (
        <div class={styles.tagRow}>
          <span>{text.fieldTags}</span>
          <span class={styles.tags}>
            {work.tags.map((tag) => (
              <VarnelTag key={tag} label={tag} muted />
            ))}
          </span>
        </div>
      )}
      {progress && <VarnelSettingRow title={text.fieldSerialization} value={progress} />}
    </VarnelSettingGroup>
  )
}

async function chooseLanguage(locale: CreatorWorkController['facts']['locale']): Promise<void> {
  const { fieldLocale } = textNow(VarnelCreatorWorkDetailPageText)
  const { all, code, fromLocale } = VarnelSupportedLanguage
  const chosen = await VarnelSheet.options({
    title: fieldLocale,
    options: all.map((language) => ({ label: VarnelSupportedLanguage.label(language), value: language })),
    selected: fromLocale(locale.peek()),
  })
  if (chosen) locale.value = code(chosen)
}

/** Another device has changed the work: the author looks at it, then goes on. */
export function ConflictNote({ controller: { core } }: CardProps) {
  const text = useText(VarnelCreatorWorkDetailPageText)
  const note = useRef<HTMLDivElement>(null)
  const isShown = core.hasConflict.value
  useLayoutEffect(() => note.current?.scrollIntoView({ block: 'center' }), [isShown])
  if (!isShown) return null
  return (
    <div ref={note} class={styles.notice} role="alert" data-key="creator-work-conflict">
      <p>{text.versionConflict}</p>
      <VarnelButton
        label={text.confirmMerge}
        size="small"
        onPressed={() => void core.acceptConflict()}
        data-key="creator-work-accept-conflict"
      />
    </div>
  )
}
