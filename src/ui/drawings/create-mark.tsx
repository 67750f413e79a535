/** The raised round button in the middle of the bottom bar, 46 by 46. */
export const CreateMark = () => (
  <svg viewBox="0 0 46 46" width="46" height="46" aria-hidden="true">
    <circle cx="23" cy="23" r="22" fill="var(--button-primary)" />
    <path d="M23 14.5v17M14.5 23h17" stroke="var(--on-button-primary)" stroke-width="2.6" stroke-linecap="round" />
  </svg>
)
