/*
 * Re-exports the home tab's cards, bars and feed extras from one module, and builds its actions:
 * one call yields a HomeActions tied to the given controller, with a HomeGlance made over the
 * given loads.
 */
import type { Latest } from '../../../core/latest'
import { HomeGlance } from '../glance/home-glance'
import type { HomeController } from '../home-controller'
import { HomeActions } from './home-actions'

// All that the first words of the tab don't wait for.
export { BooklistCard } from '../booklist/booklist-card'
export { EssayCard } from '../essay/essay-card'
export { Ambience } from '../feed/ambience'
export { GlanceGrid } from '../glance/glance-grid'
export { TrialEnd } from '../trial/trial-end'
export { TrialMenuBar } from './trial-menu-bar'
export { UndoBar } from './undo-bar'

export const makeActions = (home: HomeController, loads: Latest) => new HomeActions(home, new HomeGlance(loads))
