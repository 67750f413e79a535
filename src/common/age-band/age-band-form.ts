import { computed, signal } from '@preact/signals'
import type { AgeBandAnswer } from '../../api/auth/age-band'
import { AgeBandStatus } from '../../api/auth/age-band'

/** `ask`: the server wants to know, and it can wait. `change`: the reader corrects an answer. `create`: for a new account. */
export type AgeBandSheetMode = 'ask' | 'change' | 'create'

export interface AgeBandQuestion {
  readonly mode: AgeBandSheetMode
  /** What can be answered, in the order in which it is offered. */
  readonly options: readonly AgeBandStatus[]
  /** Whether the terms are accepted here as well. */
  readonly termsRequired?: boolean
  /** Whether somebody too young for an account can go on without one. */
  readonly guestAvailable?: boolean
}

/** What the reader has answered so far. */
export class AgeBandForm {
  readonly selected = signal<AgeBandStatus | null>(null)
  readonly guardianConsent = signal(false)
  readonly termsAccepted = signal(false)

  readonly asksForGuardian = computed(() => this.selected.value === AgeBandStatus.teen)
  readonly asksForTerms = computed(
    () => this.question.termsRequired === true && this.selected.value !== AgeBandStatus.under16,
  )
  readonly canConfirm = computed(
    () =>
      this.selected.value !== null &&
      (this.guardianConsent.value || !this.asksForGuardian.value) &&
      (this.termsAccepted.value || !this.asksForTerms.value),
  )

  constructor(readonly question: AgeBandQuestion) {}

  /** None before something is selected. */
  get answer(): AgeBandAnswer | undefined {
    const status = this.selected.peek()
    return status ? { status, guardianConsentDeclared: this.guardianConsent.peek() } : undefined
  }
}
