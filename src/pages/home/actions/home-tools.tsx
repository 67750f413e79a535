/*
 * Hands the home tab its cards, a factory for its actions, and a component that lays two bars over
 * the feed. That component reads the controller's mode and item list as signals, so a change in
 * either redraws the bars.
 */
import type { Latest } from '../../../core/latest'
import { HomeGlance } from '../glance/home-glance'
import type { HomeController } from '../home-controller'
import { HomeActions } from './home-actions'
import { TrialMenuBar } from './trial-menu-bar'
import { UndoBar } from './undo-bar'

export { BooklistCard } from '../booklist/booklist-card'
export { EssayCard } from '../essay/essay-card'
export { GlanceGrid } from '../glance/glance-grid'

export const makeActions = (home: HomeController, loads: Latest) => new HomeActions(home, new HomeGlance(loads))

interface HomeToolsProps {
  readonly controller: HomeController
  readonly actions: HomeActions
}

/** What floats over the feed. */
export function HomeTools({ controller, actions }: HomeToolsProps) {
  const isImmersive = controller.mode.value === 'immersive'
  // The undo bar is raised when the menu bar is mounted and the feed has items; in immersive mode
  // with an empty feed it stays low.
  const hasItems = controller.feed.list.items.value.length > 0
  return (
    <>
      {isImmersive && <TrialMenuBar controller={controller} actions={actions} />}
      <UndoBar dismissing={actions.dismissing} isRaised={isImmersive && hasItems} />
    </>
  )
}
