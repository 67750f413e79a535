const plain = '0123456789+-=()'
const superscripts = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾'
const subscripts = '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎'

/** A text in the small raised or lowered figures that Unicode has; the text itself when it holds anything else. */
export function readerNumericScript(text: string, script: 'sup' | 'sub'): string {
  const small = script === 'sup' ? superscripts : subscripts
  return /^[0-9+\-=()]*$/.test(text) ? text.replace(/./g, (character) => small[plain.indexOf(character)]!) : text
}
