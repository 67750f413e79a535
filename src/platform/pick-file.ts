import { Failure } from './failure'

/** The file was moved, or may not be read. */
export class FileFailure extends Failure {}

/**
 * Lets the reader choose one file with one of the given endings, such as "pdf"; null when they choose none. The device may
 * offer others all the same. Nothing is read yet, so that its size can be looked at first.
 */
export function pickFile(extensions: readonly string[]): Promise<File | null> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = extensions.map((extension) => `.${extension}`).join()
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null))
    input.addEventListener('cancel', () => resolve(null))
    input.click()
  })
}

export async function readFile(file: File): Promise<Uint8Array<ArrayBuffer>> {
  try {
    return new Uint8Array(await file.arrayBuffer())
  } catch (cause) {
    throw new FileFailure('A file could not be read', { cause })
  }
}
