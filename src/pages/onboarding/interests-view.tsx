/*
 * Draws the page of interests from the signals of the controller and of its `InterestChoice`, and
 * keeps no state of its own. Reading `.value` while rendering subscribes a component, so a tap
 * that changes the selection or opens a group draws the page again. Taps on chips and heads go to
 * `InterestChoice`, the button to `submitInterests` of the controller, which sends the choice and
 * leads on.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { OnboardingInterestGroup } from '../../api/recommendations/onboarding-interests-api'
import type { PageProps } from '../../navigation/route'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { InterestChoice } from './interest-choice'
import styles from './interests-view.module.css'
import type { OnboardingController } from './onboarding-controller'

/** What the server offers to like, in the language that was just chosen. */
export function InterestsView({ controller }: PageProps<OnboardingController>) {
  const title = useRef<HTMLHeadingElement>(null)
  // Runs once, after the first render, and moves the focus to the new page's heading, which
  // `tabIndex={-1}` makes focusable from code without a stop for the Tab key. The interests and
  // the phone must be there by then: with nothing rendered the focus is skipped, and not tried
  // later.
  useLayoutEffect(() => title.current?.focus(), [])
  const interests = controller.interests.value
  const phone = controller.phone.value
  if (!interests || !phone) return null
  // The words are picked by the code chosen on the phone, not by the locale of the interface,
  // which `saveLanguage` may have left as it was.
  const copy = phone.text.copyFor(phone.chosen.code)
  const { offer, selected, isSubmitting } = interests
  const count = selected.value.size
  return (
    <div class={styles.ground}>
      <div class={styles.view} data-key="onboarding-interests">
        <div class={styles.column}>
          <h1 ref={title} class={styles.title} tabIndex={-1} lang={phone.chosen.code}>
            {copy.prefsTitle}
          </h1>
          {offer.notice && <p class={styles.notice}>{offer.notice}</p>}
          {offer.groups.map(
            (group) => group.options.length > 0 && <Group key={group.groupKey} group={group} interests={interests} />,
          )}
        </div>
        <footer class={styles.footer}>
          <p class={styles.count} aria-live="polite">
            {copy.selected.replaceAll('{n}', String(count))} · {count}/{offer.maxSelections}
          </p>
          <VarnelButton
            label={copy.done}
            variant="ink"
            size="large"
            loading={isSubmitting.value}
            onPressed={isSubmitting.value ? undefined : () => void controller.submitInterests()}
            data-key="onboarding-done"
          />
        </footer>
      </div>
    </div>
  )
}

interface GroupProps {
  readonly group: OnboardingInterestGroup
  readonly interests: InterestChoice
}

function Group({ group, interests }: GroupProps) {
  const { groupKey, label, options } = group
  const { selected, isFull } = interests
  // A closed group keeps its chips in the document, and `inert` takes them out of reach of focus
  // and taps.
  const isOpen = interests.expanded.value.has(groupKey)
  // Counts this group's share of the selection, shown only while it is closed and not zero: of 5
  // selected with 2 in here, the head says 2.
  const count = options.filter(({ key }) => selected.value.has(key)).length
  return (
    <section class={styles.group}>
      <h2>
        <VarnelPressable
          class={styles.head}
          pressedScale={1}
          onTap={() => interests.toggleGroup(groupKey)}
          aria-expanded={isOpen}
          data-key={`onboarding-group-${groupKey}`}
        >
          <span class={styles.label}>{label}</span>
          {!isOpen && count > 0 && <span>{count}</span>}
          <span class={styles.arrow} data-open={isOpen}>
            <VarnelIcon name="chevronRight" size={20} color="currentColor" />
          </span>
        </VarnelPressable>
      </h2>
      <div class={styles.body} data-open={isOpen} inert={!isOpen}>
        <div class={styles.chips}>
          {options.map(({ key, label }) => {
            // A chip that can't be added any more is only marked as disabled and keeps its
            // `onTap`, so that `toggle` can answer the tap with a push back.
            const isSelected = selected.value.has(key)
            return (
              <VarnelPressable
                key={key}
                class={styles.chip}
                onTap={() => interests.toggle(key)}
                aria-pressed={isSelected}
                aria-disabled={isFull.value && !isSelected}
                data-key={`onboarding-interest-${key}`}
              >
                {label}
              </VarnelPressable>
            )
          })}
        </div>
      </div>
    </section>
  )
}
