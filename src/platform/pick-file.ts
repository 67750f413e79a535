import { Failure } from './failure'

/** The file was moved, or may not be read. */
export class FileFailure extends Failure {}

const endings = (extensions: readonly string[]) => extensions.map((extension) => `.${extension}`).join()

const choose = (accept: string, isForSeveral = false, source?: 'environment'): Promise<readonly File[]> => {
  const input = document.createElement('input')
  input.type = 'file'
  input.multiple = isForSeveral
  input.accept = accept
  if (source) input.setAttribute('capture', source)
  // Safari forgets a field that stands nowhere while the reader is choosing, and never tells what they chose.
  input.hidden = true
  document.body.append(input)
  const chosen = new Promise<readonly File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
  return chosen.finally(() => input.remove())
}

/**
 * Lets the reader choose one file with one of the given endings, such as "pdf"; null when they choose none. The device may
 * offer others all the same. Nothing is read yet, so that its size can be looked at first.
 */
export const pickFile = async (extensions: readonly string[]): Promise<File | null> =>
  (await choose(endings(extensions)))[0] ?? null

/** The same for any number of files. */
export const pickFiles = (extensions: readonly string[]): Promise<readonly File[]> => choose(endings(extensions), true)

/** A new picture where the device has a camera, else one that is there already. */
export const takePicture = async (): Promise<File | null> => (await choose('image/*', false, 'environment'))[0] ?? null

export async function readFile(file: File): Promise<Uint8Array<ArrayBuffer>> {
  try {
    return new Uint8Array(await file.arrayBuffer())
  } catch (cause) {
    throw new FileFailure('A file could not be read', { cause })
  }
}
