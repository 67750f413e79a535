// The package brings no types of its own.
declare module 'hyphen/*' {
  /** Puts soft hyphens into the words of a text. */
  export function hyphenateSync(text: string): string
}
