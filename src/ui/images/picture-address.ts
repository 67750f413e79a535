import { appAddress } from '../../platform/app-address'
import { carriedAddress } from '../../platform/http-address'

// Only the names of the files are taken into the build, not what is in them.
const shippedPictures: ReadonlySet<string> = new Set(
  Object.keys(import.meta.glob('/public/assets/**/*.{png,jpg,webp,svg}')).map((path) => path.replace('/public/', '')),
)

const assetMark = 'asset:'

/**
 * Where the browser finds a picture: one of the app's own by "asset:assets/...", any other by its address. Null for an
 * asset that does not ship with the app, so that a name from the server leads to no other file.
 */
export function pictureAddress(reference: string): string | null {
  if (!reference.startsWith(assetMark)) return carriedAddress(reference)
  const path = reference.slice(assetMark.length)
  return shippedPictures.has(path) ? appAddress(path) : null
}
