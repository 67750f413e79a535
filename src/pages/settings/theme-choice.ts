import { type Signal, signal } from '@preact/signals'
import { type ReaderPreferencesApi, ReaderThemeMode } from '../../api/profile/reader-preferences-api'
import type { AppThemeModeService } from '../../common/theme/app-theme-mode-service'
import { developerLog } from '../../core/developer-log'
import { type Load, Superseded } from '../../core/latest'
import { asFailure } from '../../platform/failure'

/** The theme that the account has chosen. */
export class ThemeChoice {
  readonly mode: Signal<ReaderThemeMode>
  /** Until the account's choice is known, and while another one is saved. */
  readonly isBusy = signal(true)

  constructor(
    private readonly api: ReaderPreferencesApi,
    private readonly look: AppThemeModeService,
  ) {
    this.mode = signal(look.mode.peek())
  }

  load = async ({ isCurrent }: Load) => {
    try {
      const { themeMode } = await this.api.preferences()
      if (isCurrent()) this.use(themeMode)
    } catch (thrown) {
      this.mode.value = ReaderThemeMode.system
      throw thrown
    } finally {
      this.isBusy.value = false
    }
  }

  /** Shows the choice at once; when the server refuses it, all is as it was. */
  select = async (mode: ReaderThemeMode) => {
    const [previousMode, previousLook] = [this.mode.peek(), this.look.mode.peek()]
    if (this.isBusy.peek() || mode === previousMode) return
    this.isBusy.value = true
    this.use(mode)
    try {
      const { themeMode } = await this.api.updateThemeMode(mode)
      this.use(themeMode)
    } catch (thrown) {
      const failure = asFailure(thrown)
      // Whoever is signed in by now keeps the look that is there.
      if (failure instanceof Superseded) return
      developerLog('SettingsController', '主题模式回写失败', failure)
      this.mode.value = previousMode
      this.look.apply(previousLook)
    } finally {
      this.isBusy.value = false
    }
  }

  private use(mode: ReaderThemeMode): void {
    this.mode.value = mode
    this.look.apply(mode)
  }
}
