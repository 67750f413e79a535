/** What readers sign in by: an e-mail address, or else an account name or a phone number. */
export type AuthIdentifierKind = 'email' | 'account'

export const identifierKindOf = (text: string): AuthIdentifierKind => (text.includes('@') ? 'email' : 'account')

/** A phone number goes without the marks that people write it with; everything else goes as it was typed. */
export function submittedIdentifierOf(text: string): string {
  const typed = text.trim()
  const bare = typed.replace(/[\s().-]+/g, '')
  return /^\+?[0-9]{6,20}$/.test(bare) ? bare : typed
}
