import { at } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelHomePageText extends texts('pages.home', {
  immersiveModeTab: at('modeTabs.immersive'),
  quickBrowseModeTab: at('modeTabs.quickBrowse'),
  searchSemanticLabel: at('actions.search'),
  notificationsSemanticLabel: at('actions.notifications'),
}) {}
