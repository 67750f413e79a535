import { Failure } from '../../platform/failure'

/** The bytes are no whole, well-formed picture of the kind that they are said to be. */
export class InvalidPublicImage extends Failure {
  constructor() {
    super('Invalid public image')
  }
}

export function check(isSound: boolean): asserts isSound {
  if (!isSound) throw new InvalidPublicImage()
}

export const viewOf = ({ buffer, byteOffset, byteLength }: Uint8Array) => new DataView(buffer, byteOffset, byteLength)

export const asciiAt = (bytes: Uint8Array, from: number, length: number): string =>
  String.fromCharCode(...bytes.subarray(from, from + length))

export const startsWith = (bytes: Uint8Array, text: string): boolean => asciiAt(bytes, 0, text.length) === text

export const ascii = (text: string): Uint8Array => Uint8Array.from(text, (character) => character.charCodeAt(0))

export function joined(parts: readonly Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    whole.set(part, at)
    at += part.length
  }
  return whole
}
