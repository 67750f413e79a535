export interface ReaderMenuAction {
  /** Null for an entry that is shown but out of reach. */
  readonly onTap: (() => void) | null
}

/** What can be done with selected text. The menu leaves out what is missing here. */
export interface ReaderSelectionMenuActions {
  readonly comment?: ReaderMenuAction
  readonly highlight?: ReaderMenuAction
  readonly explain?: ReaderMenuAction
  readonly retranslate?: ReaderMenuAction
  readonly note?: ReaderMenuAction
  /** Is told where the entry stood, for sheets of the device that point at it. */
  readonly share?: (anchor: DOMRect) => void
  readonly correction?: ReaderMenuAction
  readonly report?: ReaderMenuAction
}
