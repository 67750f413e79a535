import { signal } from '@preact/signals'
import { type ReaderThemeMode, readerPreferencesApi } from '../../api/profile/reader-preferences-api'
import { appThemeModeService } from '../../common/theme/app-theme-mode-service'
import { developerLog } from '../../core/developer-log'
import { type Latest, Superseded } from '../../core/latest'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'

/** The theme that the account has chosen. */
export class ThemeChoice {
  private readonly api = find(readerPreferencesApi)
  private readonly look = find(appThemeModeService)
  readonly mode = signal(this.look.mode.peek())
  /** Until the account's choice is known, and while another one is saved. */
  readonly isBusy = signal(true)

  load = async (loads: Latest) => {
    await loads.show(this.api.preferences(), ({ themeMode }) => this.use(themeMode))
    const failure = loads.failure.peek()
    if (failure) developerLog('SettingsController', '设置页接口失败：阅读偏好', failure)
    this.isBusy.value = false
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
