import { coinPriceLabel, coinPricings } from '../../common/authoring/coin-price'
import { InlineError } from '../../common/authoring/inline-error'
import type { PageProps } from '../../navigation/route'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSettingGroup } from '../../ui/layout/varnel-setting-group'
import { VarnelSettingRow } from '../../ui/layout/varnel-setting-row'
import { VarnelSwitchRow } from '../../ui/layout/varnel-switch-row'
import type { PublishFlowController } from './publish-flow-controller'
import styles from './publish-flow-page.module.css'
import { ageRatings } from './work-facts'
import { publishSources } from './work-rights'

type Props = PageProps<PublishFlowController>

interface ChoiceProps<T extends string> {
  readonly label: string
  readonly options: readonly T[]
  readonly selected: T
  readonly labelOf: (option: T) => string
  readonly onChosen: (option: T) => void
  readonly keyPrefix: string
}

/** One of a few. What is chosen but no longer offered leaves the others to be tapped. */
function ChoiceRow<T extends string>({ label, options, selected, labelOf, onChosen, keyPrefix }: ChoiceProps<T>) {
  return (
    <div class={styles.choice}>
      <span>{label}</span>
      <div class={styles.tags}>
        {options.map((option) => (
          <VarnelTag
            key={option}
            label={labelOf(option)}
            selected={option === selected}
            onTap={() => onChosen(option)}
            data-key={`${keyPrefix}-${option}`}
          />
        ))}
      </div>
    </div>
  )
}

/** By which right the work stands here, who may read it, and what it costs. */
export function RightsForm({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { facts, rights } = controller
  const source = rights.source.value
  return (
    <>
      <VarnelSettingGroup title={text.rightsLabel}>
        <ChoiceRow
          label={text.sourceLabel}
          options={publishSources.filter(rights.canPublish)}
          selected={source}
          labelOf={text.sourceOption}
          onChosen={(chosen) => {
            rights.source.value = chosen
            void rights.lookForDuplicates()
          }}
          keyPrefix="publish-flow-source"
        />
        {!rights.canPublish(source) && <p class={styles.inset}>{text.sourceUnavailable}</p>}
        {source === 'original' && (
          <VarnelSwitchRow
            title={text.declaration}
            value={rights.isDeclared.value}
            onChanged={(isDeclared) => {
              rights.isDeclared.value = isDeclared
            }}
            data-key="publish-flow-declaration"
          />
        )}
        {source === 'licensed' && (
          <div class={styles.fields}>
            <div class={styles.tags}>
              <VarnelButton
                label={rights.proof.value?.name ?? text.selectProof}
                variant="bordered"
                loading={rights.isUploadingProof.value}
                onPressed={() => void rights.pickProof()}
                data-key="publish-flow-proof"
              />
              <ProofEnd controller={controller} />
            </div>
          </div>
        )}
        <ChoiceRow
          label={text.ageRatingLabel}
          options={ageRatings}
          selected={facts.ageRating.value}
          labelOf={text.ageRatingOption}
          onChosen={(rating) => {
            facts.ageRating.value = rating
          }}
          keyPrefix="publish-flow-age"
        />
        {!rights.isAttributed.value && <Price controller={controller} />}
      </VarnelSettingGroup>
      {rights.isAttributed.value && <Attribution controller={controller} />}
    </>
  )
}

function Price({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { core, price } = controller
  const options = price.canSell.value ? (['free', 'commercial'] as const) : (['free'] as const)
  const isWhole = price.pricing.value === 'whole'
  return (
    <>
      <ChoiceRow
        label={text.monetizationLabel}
        options={options}
        selected={price.monetization.value}
        labelOf={text.monetizationOption}
        onChosen={price.sell}
        keyPrefix="publish-flow-monetization"
      />
      {!price.isFree.value && !price.canSell.value && <p class={styles.inset}>{text.freeEditionRequired}</p>}
      {!price.isFree.value && price.canSell.value && (
        <>
          {core.form.value === 'single' ? (
            <ChoiceRow
              label={text.coinPricingLabel}
              options={coinPricings}
              selected={price.pricing.value}
              labelOf={text.coinPricingOption}
              onChosen={price.priceBy}
              keyPrefix="publish-flow-pricing"
            />
          ) : (
            <p class={styles.inset}>{text.serialCoinPricingHint}</p>
          )}
          <div class={styles.fields}>
            <VarnelInput
              key={price.pricing.value}
              text={isWhole ? price.wholePrice : price.chapterPrice}
              label={coinPriceLabel(text, price.pricing.value)}
              digitsOnly
              data-key="publish-flow-price"
            />
          </div>
        </>
      )}
    </>
  )
}

/** Takes a proof away, and tells why one could not be sent. */
function ProofEnd({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { rights } = controller
  return (
    <>
      {rights.proof.value && (
        <VarnelButton
          label={text.removeProof}
          variant="plainDanger"
          onPressed={rights.removeProof}
          data-key="publish-flow-proof-remove"
        />
      )}
      <InlineError error={rights.proofError.value} />
    </>
  )
}

function Attribution({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { rights } = controller
  const isReprint = rights.source.value === 'reprint'
  return (
    <>
      <VarnelSettingGroup title={text.attributionLabel}>
        <div class={styles.fields}>
          <VarnelInput
            text={rights.originalAuthor}
            label={isReprint ? text.originalAuthorLabel : text.publicDomainAuthorLabel}
            hint={isReprint ? text.originalAuthorHint : text.publicDomainAuthorHint}
            maxLength={300}
            showCounter={false}
            data-key="publish-flow-original-author"
          />
          <VarnelInput
            text={rights.reference}
            label={isReprint ? text.sourceRefLabel : text.publicDomainNoteLabel}
            hint={isReprint ? text.sourceRefHint : text.publicDomainNoteHint}
            maxLines={2}
            data-key="publish-flow-source-ref"
          />
        </div>
        {isReprint ? (
          <>
            <div>
              <VarnelSettingRow
                title={text.reprintProofLabel}
                value={rights.proof.value?.name ?? text.reprintProofPick}
                onTap={() => void rights.pickProof()}
                data-key="publish-flow-proof"
              />
              <div class={styles.under}>
                <ProofEnd controller={controller} />
              </div>
            </div>
            <VarnelSwitchRow
              title={text.reprintConfirm}
              value={rights.isReprintAccepted.value}
              onChanged={(isAccepted) => {
                rights.isReprintAccepted.value = isAccepted
              }}
              data-key="publish-flow-reprint-confirm"
            />
          </>
        ) : (
          <Duplicates controller={controller} />
        )}
        <VarnelSettingRow
          title={isReprint ? text.reprintMonetizationLabel : text.publicDomainMonetizationLabel}
          value={isReprint ? text.reprintMonetizationValue : text.publicDomainMonetizationValue}
        />
      </VarnelSettingGroup>
      {!isReprint && <p class={styles.note}>{text.publicDomainNote}</p>}
    </>
  )
}

/** Whether somebody has published the same book already. */
function Duplicates({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { duplicates, isLookingForDuplicates } = controller.rights
  const found = duplicates.value
  return (
    <div class={styles.inset} aria-live="polite">
      {isLookingForDuplicates.value && <p class={styles.quiet}>{text.duplicateChecking}</p>}
      {found?.length === 0 && <p class={styles.result}>{text.duplicateNone}</p>}
      {found && found.length > 0 && (
        <>
          <p>{text.duplicateFound}</p>
          {found.map(({ title, author }) => (
            <p key={`${title} ${author}`} class={styles.quiet}>
              {author.trim() ? text.duplicateItem({ title, author }) : title}
            </p>
          ))}
        </>
      )}
    </div>
  )
}
