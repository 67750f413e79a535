/*
 * Asks the reader for all that a claim or a takedown needs, in one sheet with two forms. Opening
 * it creates the controller, which both forms write to directly and which decides when the main
 * button works. A successful submit shows a toast and closes the sheet with true, and this becomes
 * the answer to whoever opened it. After a failure the sheet stays open with what was entered, and
 * the footer says what went wrong. While a request is being sent, the fields hold still.
 */
import type { ComponentChildren } from 'preact'
import type { WorkAttribution } from '../../api/works/work-attribution'
import { VarnelBookAttributionText } from '../../text/groups/book-detail/book-attribution-text'
import { VarnelBookRatePageText } from '../../text/groups/book-detail/book-rate-text'
import { VarnelInlineError } from '../../text/inline-error'
import { textNow, useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelSwitch } from '../../ui/controls/varnel-switch'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelSheetFooter } from '../../ui/sheets/varnel-sheet-footer'
import { VarnelSheetHeader } from '../../ui/sheets/varnel-sheet-header'
import { VarnelToast } from '../../ui/toast/varnel-toast'
import { workSourceLabel } from './where-it-is-from'
import { identities, requestedActions, WorkRightsController, type WorkRightsMode } from './work-rights-controller'
import styles from './work-rights-sheet.module.css'

interface RightsRequest {
  readonly mode: WorkRightsMode
  readonly workId: string
  readonly title: string
  readonly attribution: WorkAttribution
}

/** Returns whether a request was sent. */
export async function openWorkRights(request: RightsRequest): Promise<boolean> {
  // Made once, outside the component, so that drawing the sheet again doesn't lose what was
  // entered.
  const controller = new WorkRightsController(request.mode, request.workId)
  // The sheet gets isBusy as a signal and not as its present value, because the lock has to follow
  // a sending that starts later.
  const isSent = await VarnelSheet.show<true>(
    ({ close }) => <WorkRightsSheet controller={controller} request={request} close={close} />,
    { controller, locked: controller.sending.isBusy, height: '86dvh', padding: '40px 20px 20px' },
  )
  // Closing without an answer, as the cancel button does, counts as not sent.
  return isSent ?? false
}

interface PartProps {
  readonly controller: WorkRightsController
}

interface WorkRightsSheetProps extends PartProps {
  readonly request: RightsRequest
  /**
   * Takes true or nothing, so a sheet can't be closed with an explicit false.
   */
  readonly close: (isSent?: true) => void
}

function WorkRightsSheet({ controller, request, close }: WorkRightsSheetProps) {
  const text = useText(VarnelBookAttributionText)
  const { cancel } = useText(VarnelBookRatePageText)
  const { title, attribution } = request
  const isClaim = controller.mode === 'claim'
  const isSending = controller.sending.isBusy.value
  // An error of the form itself goes before the words of the sending in the footer.
  const error = controller.error.value
  // Stops on false and leaves the sheet open, where the error is then shown. The words for the
  // toast are fetched with textNow, since this part runs after an await and not while drawing.
  const submit = async () => {
    if (!(await controller.submit())) return
    const { claimSubmitted, takedownSubmitted } = textNow(VarnelBookAttributionText)
    VarnelToast.show(isClaim ? claimSubmitted : takedownSubmitted)
    close(true)
  }
  return (
    <div class={styles.sheet}>
      <div class={styles.scroller}>
        <div>
          <p class={styles.eyebrow}>{isClaim ? text.claimSheetEyebrow : title}</p>
          <VarnelSheetHeader title={isClaim ? text.claimSheetTitle({ title }) : text.takedownTitle} />
        </div>
        {isClaim ? (
          <ClaimForm controller={controller} attribution={attribution} />
        ) : (
          <TakedownForm controller={controller} />
        )}
      </div>
      <VarnelSheetFooter
        error={error ? VarnelInlineError.value(error) : controller.sending.words}
        isBusy={isSending}
        other={{ label: cancel, onPress: () => close() }}
        main={{
          label: isClaim ? text.submitClaim : text.submitTakedown,
          onPress: controller.canSubmit.value ? () => void submit() : undefined,
          'data-key': 'rights-submit',
        }}
      />
    </div>
  )
}

/**
 * Shows whose work is claimed, takes proofs and asks for the declaration. Of the three methods
 * only the proof can be used: it is marked as selected for good, and the other two carry a badge.
 * None of the tiles has a tap, so they are drawn as plain boxes and no choice is stored.
 */
function ClaimForm({ controller, attribution }: PartProps & { readonly attribution: WorkAttribution }) {
  const text = useText(VarnelBookAttributionText)
  // Null when nothing is known of the source, and then the hint is left out.
  const source = workSourceLabel(text, attribution)
  const { isDeclared } = controller
  return (
    <>
      <div class={styles.brief}>
        <p>
          {text.originalPrefix} {attribution.originalAuthor}
        </p>
        {source && <p class={styles.hint}>{text.sourceBrief({ source })}</p>}
      </div>
      <Group label={text.methodLabel}>
        <Tile title={text.methodProof} hint={text.methodProofHint} selected />
        <Tile title={text.methodEdit} badge={text.methodUnavailable} />
        <Tile title={text.methodEmail} badge={text.methodUnavailable} />
      </Group>
      <Proofs controller={controller} label={text.uploadProof} />
      <div class={styles.declaration}>
        <span>{text.declaration}</span>
        <VarnelSwitch
          value={isDeclared.value}
          onChanged={
            controller.sending.isBusy.value
              ? undefined
              : (value) => {
                  // Turning the switch feeds canSubmit, so the main button wakes or goes dead at
                  // once. During sending the handler is missing and the switch can't be moved.
                  isDeclared.value = value
                }
          }
          semanticLabel={text.declaration}
          data-key="rights-declaration"
        />
      </div>
    </>
  )
}

/**
 * Asks who makes the demand, how to answer them and what should happen to the work. The input gets
 * the email signal itself, so each edit also clears an old error through the controller's watch.
 * Proofs are offered here but not required.
 */
function TakedownForm({ controller }: PartProps) {
  const text = useText(VarnelBookAttributionText)
  const { identity, requestedAction } = controller
  const isSending = controller.sending.isBusy.value
  // Keyed by the values sent to the server. A value added to the controller's lists needs a label
  // here too, or looking it up by that value no longer type-checks.
  const identityLabels = {
    author: text.identityAuthor,
    publisher_or_agent: text.identityPublisher,
    other_rights_holder: text.identityOther,
  }
  const actionLabels = { remove_work: text.actionRemove, correct_attribution: text.actionCorrect }
  return (
    <>
      <p class={styles.brief}>{text.takedownNotice}</p>
      <Group label={text.identityLabel}>
        <div class={styles.tags}>
          {identities.map((value) => (
            <VarnelTag
              key={value}
              label={identityLabels[value]}
              selected={identity.value === value}
              onTap={() => {
                // The signal always holds one of the values, so a tap moves the choice and can't
                // clear it.
                if (!isSending) identity.value = value
              }}
              data-key={`rights-${value}`}
            />
          ))}
        </div>
      </Group>
      <VarnelInput
        text={controller.email}
        label={text.emailLabel}
        hint={text.emailHint}
        keyboardType="email"
        enabled={!isSending}
        data-key="rights-email"
      />
      <Proofs controller={controller} label={text.uploadMaterial} />
      <Group label={text.actionLabel}>
        {requestedActions.map((value) => (
          <Tile
            key={value}
            title={actionLabels[value]}
            selected={requestedAction.value === value}
            onTap={() => {
              // The check sits inside the handler because a Tile without onTap becomes a plain
              // div. The choices thus remain buttons with their pressed state while a request is
              // being sent.
              if (!isSending) requestedAction.value = value
            }}
          />
        ))}
      </Group>
    </>
  )
}

/**
 * The upload button with the files added so far, used by both forms under different labels. Files
 * are keyed by id, so two with the same name can stand side by side and be removed one by one.
 */
function Proofs({ controller, label }: PartProps & { readonly label: string }) {
  const text = useText(VarnelBookAttributionText)
  // Also keeps the handler on the button during an upload, when canAddProof is false, so it shows
  // as loading and not as disabled. A tap then has no effect, since addProof checks again. With 10
  // proofs and no upload the handler is gone.
  const isUploading = controller.isUploading.value
  return (
    <div class={styles.group}>
      <VarnelButton
        label={label}
        variant="bordered"
        size="large"
        leadingIcon="plus"
        loading={isUploading}
        onPressed={controller.canAddProof.value || isUploading ? () => void controller.addProof() : undefined}
        data-key="rights-upload"
      />
      {controller.proofs.value.map(({ id, name }) => (
        <div key={id} class={styles.proof}>
          <bdi class={styles.fileName}>{name}</bdi>
          <VarnelButton
            semanticLabel={text.removeProofSemanticLabel({ name })}
            variant="plainQuiet"
            size="small"
            leadingIcon="close"
            onPressed={controller.sending.isBusy.value ? undefined : () => controller.removeProof(id)}
          />
        </div>
      ))}
    </div>
  )
}

/**
 * A label over its content, for the parts of both forms that belong together.
 */
const Group = ({ label, children }: { readonly label: string; readonly children: ComponentChildren }) => (
  <div class={styles.group}>
    <p class={styles.label}>{label}</p>
    {children}
  </div>
)

interface TileProps {
  readonly title: string
  readonly hint?: string
  /** Why it can't be chosen. */
  readonly badge?: string
  readonly selected?: boolean
  /**
   * Left out where there is nothing to choose.
   */
  readonly onTap?: () => void
}

/**
 * A box with a title that can show a hint, a badge and a check mark. It serves as a choice when it
 * has a tap and as plain information otherwise.
 */
function Tile({ title, hint, badge, selected = false, onTap }: TileProps) {
  // The filter drops the looks that don't apply, so a selected tile without a badge gets just the
  // two classes "tile" and "selected".
  const look = [styles.tile, selected && styles.selected, badge && styles.unavailable].filter(Boolean).join(' ')
  const content = (
    <>
      <span class={styles.tileWords}>
        <span>{title}</span>
        {hint && <span class={styles.hint}>{hint}</span>}
      </span>
      {badge && <VarnelTag label={badge} />}
      {selected && <VarnelIcon name="check" size={16} color="var(--accent)" />}
    </>
  )
  // Without a tap there is no pressed state to announce either, so the content goes into a div.
  if (!onTap) return <div class={look}>{content}</div>
  return (
    <VarnelPressable class={look} onTap={onTap} aria-pressed={selected}>
      {content}
    </VarnelPressable>
  )
}
