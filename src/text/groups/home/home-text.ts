import { at } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelHomePageText extends texts('pages.home', {
  /** A way of showing the home page: one opening at a time, to be read. Not a command. */
  immersiveModeTab: at('modeTabs.immersive'),
  quickBrowseModeTab: at('modeTabs.quickBrowse'),
  searchSemanticLabel: at('actions.search'),
  notificationsSemanticLabel: at('actions.notifications'),
}) {}
