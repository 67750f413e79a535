import { useState } from 'preact/hooks'
import { longestWorkSummary, longestWorkTitle } from '../../api/publishing/author-publish'
import { InlineError } from '../../common/authoring/inline-error'
import { SectionHeader } from '../../common/authoring/section-header'
import { BookTagPicker } from '../../common/book-tags/book-tag-picker'
import type { PageProps } from '../../navigation/route'
import { VarnelBookTagText } from '../../text/groups/explore/book-tag-text'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import type { PublishFlowController } from './publish-flow-controller'
import styles from './publish-flow-page.module.css'
import { RightsForm } from './rights-form'
import { aiLevels } from './work-facts'

type Props = PageProps<PublishFlowController>

/** What readers learn of the work before they open it, and what the platform has to know. */
export const InfoStep = ({ controller }: Props) => (
  <>
    <FactsForm controller={controller} />
    <Sorting controller={controller} />
    <PresetTags controller={controller} />
    <div
      class={styles.step}
      data-missing={(controller.rights.problem.value ?? controller.price.problem.value) !== null}
    >
      <RightsForm controller={controller} />
    </div>
  </>
)

function FactsForm({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { facts, rights } = controller
  const language = facts.language.value
  const pickLanguage = async () => {
    const options = VarnelSupportedLanguage.all.map((value) => ({ label: VarnelSupportedLanguage.label(value), value }))
    const picked = await VarnelSheet.options({ title: text.sourceLanguageLabel, options, selected: language })
    if (!picked) return
    facts.language.value = picked
    void rights.lookForDuplicates()
  }
  const pickLevel = async () => {
    const options = aiLevels.map((value) => ({
      label: text.aiLevelOption(value),
      description: text.aiLevelDescription(value),
      value,
    }))
    const picked = await VarnelSheet.options({ title: text.aiLevelLabel, options, selected: facts.aiLevel.peek() })
    if (picked) facts.aiLevel.value = picked
  }
  return (
    <VarnelSettingGroup>
      <div class={styles.fields} data-missing={facts.title.value.trim() === ''}>
        <VarnelInput
          text={facts.title}
          label={text.workTitleLabel}
          hint={text.workTitleHint}
          maxLength={longestWorkTitle}
          showCounter={false}
          onChanged={() => void rights.lookForDuplicates()}
          data-key="publish-flow-work-title"
        />
        <VarnelInput
          text={facts.summary}
          label={text.summaryLabel}
          hint={text.summaryHint}
          maxLength={longestWorkSummary}
          minLines={2}
          maxLines={6}
          data-key="publish-flow-summary-input"
        />
      </div>
      <CoverRow controller={controller} />
      <VarnelSettingRow
        title={text.sourceLanguageLabel}
        value={VarnelSupportedLanguage.label(language)}
        onTap={() => void pickLanguage()}
        data-key="publish-flow-language"
      />
      <VarnelSettingRow
        title={text.aiLevelLabel}
        value={text.aiLevelOption(facts.aiLevel.value)}
        onTap={() => void pickLevel()}
        data-key="publish-flow-ai-level"
      />
    </VarnelSettingGroup>
  )
}

function CoverRow({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { facts } = controller
  const isBusy = facts.isUploadingCover.value
  const cover = facts.cover.value
  return (
    <div>
      <VarnelPressable
        class={styles.line}
        pressedScale={0.99}
        aria-label={isBusy ? text.workCoverUploading : text.workCoverLabel}
        onTap={isBusy ? undefined : () => void facts.pickCover()}
        data-key="publish-flow-work-cover"
      >
        <VarnelBookCover image={cover} title={facts.title.value} width={40} />
        <span class={styles.grow}>
          <span>{text.workCoverLabel}</span>
          <span class={styles.below}>{text.workCoverSubtitle}</span>
        </span>
        {isBusy ? (
          <VarnelSpinner size={16} />
        ) : (
          <span class={styles.act}>{cover ? text.workCoverReplace : text.workCoverUpload}</span>
        )}
      </VarnelPressable>
      {facts.coverError.value && (
        <div class={styles.under}>
          <InlineError error={facts.coverError.value} data-key="publish-flow-cover-error" />
        </div>
      )}
    </div>
  )
}

function Sorting({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { pickerTitle } = useText(VarnelBookTagText)
  const { sorting } = controller
  const catalog = sorting.catalog.value
  return (
    <section class={styles.section} data-missing={sorting.problem.value !== null}>
      <SectionHeader title={sorting.usesBookTags.value ? pickerTitle : text.categoryKeys} />
      {!catalog && sorting.isLoading.value && <VarnelSkeleton height={32} />}
      {!catalog && !sorting.isLoading.value && (
        <>
          <InlineError error={sorting.failure.value} />
          <div>
            <VarnelButton
              label={text.catalogRetry}
              variant="bordered"
              onPressed={() => void controller.loadCatalog()}
              data-key="publish-flow-catalog-retry"
            />
          </div>
        </>
      )}
      {sorting.usesBookTags.value && (
        <BookTagPicker selection={sorting.bookTags.value} onToggle={sorting.toggleBookTag} />
      )}
      {catalog && !catalog.hasBookTags && (
        <div class={styles.tags}>
          {catalog.categories.length === 0 && <p class={styles.quiet}>{text.catalogEmpty}</p>}
          {catalog.categories.map(({ key }) => (
            <VarnelTag
              key={key}
              label={sorting.categoryLabel(key)}
              selected={sorting.categoryKeys.value.includes(key)}
              onTap={() => sorting.toggleCategory(key)}
              data-key={`publish-flow-category-${key}`}
            />
          ))}
        </div>
      )}
    </section>
  )
}

const tagsAtFirst = 6

function PresetTags({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const [isUnfolded, setUnfolded] = useState(false)
  const { sorting } = controller
  const tags = sorting.catalog.value?.tags
  if (!tags) return null
  const isChosen = (key: string) => sorting.presetTags.value.includes(key)
  const shown = tags.filter(({ key }, index) => isUnfolded || index < tagsAtFirst || isChosen(key))
  return (
    <section class={styles.section}>
      <SectionHeader title={text.tagsLabel} />
      {tags.length === 0 && <p class={styles.quiet}>{text.tagsEmpty}</p>}
      <div class={styles.tags} data-key="publish-flow-tags">
        {shown.map(({ key, displayName }) => (
          <VarnelTag
            key={key}
            label={displayName}
            selected={isChosen(key)}
            onTap={() => sorting.togglePresetTag(key)}
            data-key={`publish-flow-tag-${key}`}
          />
        ))}
        {tags.length > tagsAtFirst && (
          <VarnelButton
            label={isUnfolded ? text.tagsCollapse : text.tagsMore}
            variant="plain"
            size="small"
            aria-expanded={isUnfolded}
            onPressed={() => setUnfolded(!isUnfolded)}
          />
        )}
      </div>
    </section>
  )
}
