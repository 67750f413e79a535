/** The code in what a friend has sent: a whole message, its link, or the code alone. */
export function shareTokenIn(text: string): string {
  const code = text.trim().split('#').at(-1)!.trim()
  return code.match(/[\w-]{43}/g)?.at(-1) ?? code
}
