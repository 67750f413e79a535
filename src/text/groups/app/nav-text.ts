import { plain } from '../../text-kinds'
import { texts } from '../../texts'

/** The five tabs of the app. */
export class VarnelNavText extends texts('nav', {
  home: plain,
  explore: plain,
  create: plain,
  shelf: plain,
  profile: plain,
}) {}
