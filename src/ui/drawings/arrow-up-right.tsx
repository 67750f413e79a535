/** The arrow that ends a call to action, 20 by 20, in the colour of the text around it. */
export const ArrowUpRight = () => (
  <svg
    viewBox="0 0 20 20"
    width="20"
    height="20"
    fill="none"
    stroke="currentColor"
    stroke-width="1.5"
    stroke-linecap="round"
    stroke-linejoin="round"
    aria-hidden="true"
  >
    <path d="M5.25 14.75l9.25-9.25M7 5.25h7.75V13" />
  </svg>
)
