/** In which texts were written before they were all Unicode, by the language of their author. */
const formerEncodings: Readonly<Record<string, string>> = {
  zhHans: 'gb18030',
  zhHant: 'big5',
  ja: 'shift_jis',
  ko: 'euc-kr',
  ru: 'windows-1251',
}

/** The words of a text file, which doesn't say how it is written. */
export function decodeText(bytes: Uint8Array, language: string): string {
  const mark = bytes[0]! * 256 + bytes[1]!
  if (mark === 0xfffe || mark === 0xfeff) {
    return new TextDecoder(mark === 0xfffe ? 'utf-16le' : 'utf-16be').decode(bytes)
  }
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder(formerEncodings[language] ?? 'windows-1252').decode(bytes)
  }
}
