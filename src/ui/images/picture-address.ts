import { publicAddress } from '../../core/public-address'
import { appAddress } from '../../platform/app-address'
import { carriedAddress } from '../../platform/http-address'

// Only the names of the files are taken into the build, not what is in them.
const shippedPictures: ReadonlySet<string> = new Set(
  Object.keys(import.meta.glob('/public/assets/**/*.{png,jpg,webp,svg}')).map((path) => path.replace('/public/', '')),
)

const assetMark = 'asset:'

/**
 * Where the browser finds a picture: one of the app's own by "asset:assets/...", any other by its address. Null for an
 * asset that does not ship with the app, so that a name from the server leads to no other file, and for any address that
 * isn't a public one. A picture written into its own address asks nobody for anything.
 */
export function pictureAddress(reference: string): string | null {
  if (reference.startsWith('data:image/')) return reference
  if (!reference.startsWith(assetMark)) {
    const address = publicAddress(reference)
    return address && carriedAddress(address)
  }
  const path = reference.slice(assetMark.length)
  return shippedPictures.has(path) ? appAddress(path) : null
}
