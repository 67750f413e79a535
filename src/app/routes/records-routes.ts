import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const recordsRoutes: RoutesOf<
  | '/profile/notes-highlights'
  | '/profile/reading-marks'
  | '/profile/reading-marks/book'
  | '/profile/recently-viewed'
  | '/profile/reading-week'
  | '/profile/liked-content'
  | '/profile/my-ratings'
> = {
  '/profile/notes-highlights': placeholder,
  '/profile/reading-marks': placeholder,
  '/profile/reading-marks/book': placeholder,
  '/profile/recently-viewed': placeholder,
  '/profile/reading-week': placeholder,
  '/profile/liked-content': placeholder,
  '/profile/my-ratings': placeholder,
}
