import type { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { presentAccount } from '../../core/present-account'
import { PageController } from '../../navigation/page-controller'
import { ReaderCore } from './reader-core'
import { ReaderOpening } from './reader-opening'
import { ReaderPanels } from './reader-panels'
import { ReaderProgress } from './reader-progress'
import { ReaderTurns } from './reader-turns'

/** One open reader: the core, and around it a class for each matter of reading. Handed down to all that it shows. */
export class ReaderController extends PageController {
  readonly core: ReaderCore
  readonly opening: ReaderOpening
  readonly turns: ReaderTurns
  readonly panels: ReaderPanels
  readonly progress: ReaderProgress

  constructor(args: ReaderRouteArgs) {
    super()
    this.core = new ReaderCore(args)
    this.opening = new ReaderOpening(this.core, args)
    this.turns = new ReaderTurns(this.core)
    this.panels = new ReaderPanels(this.core)
    this.progress = new ReaderProgress(this.core, this.opening)
    this.watch(presentAccount, () => void this.opening.reopen())
    this.onClose(() => this.core.close())
    void this.opening.open()
  }

  override handleBack(): boolean {
    return this.core.pages.selection.clearIfAny() || this.panels.back()
  }
}
