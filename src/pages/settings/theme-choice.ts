import { signal } from '@preact/signals'
import { type ReaderThemeMode, readerPreferencesApi } from '../../api/profile/reader-preferences-api'
import { appThemeModeService } from '../../common/theme/app-theme-mode-service'
import { developerLog } from '../../core/developer-log'
import { type Latest, Superseded } from '../../core/latest'
import { find } from '../../core/registry'
import { localStorageService } from '../../core/storage/local-storage-service'
import { asFailure } from '../../platform/failure'

/** The theme that the account has chosen. */
export class ThemeChoice {
  private readonly api = find(readerPreferencesApi)
  private readonly storage = find(localStorageService)
  private readonly look = find(appThemeModeService)
  readonly mode = signal(this.look.mode.peek())
  /** While a choice is saved. */
  readonly isBusy = signal(false)
  private loads: Latest | null = null

  load = async (loads: Latest) => {
    const unsent = this.storage.getString(this.unsentKey())
    // A choice made without a network is newer than what the server knows.
    if (unsent) {
      this.isBusy.value = true
      const isSettled = await this.send(unsent as ReaderThemeMode)
      this.isBusy.value = false
      if (isSettled) return
    }
    this.loads = loads
    await loads.show(this.api.preferences(), ({ themeMode }) => this.use(themeMode))
    const failure = loads.failure.peek()
    if (failure) developerLog('SettingsController', '设置页接口失败：阅读偏好', failure)
  }

  /** Shows the choice at once; when the server refuses it, all is as it was. */
  select = async (mode: ReaderThemeMode) => {
    const [previousMode, previousLook] = [this.mode.peek(), this.look.mode.peek()]
    if (this.isBusy.peek() || mode === previousMode) return
    // An answer that was asked for before would bring back the former look.
    this.loads?.drop()
    this.isBusy.value = true
    this.use(mode)
    if (!(await this.send(mode))) {
      this.mode.value = previousMode
      this.look.apply(previousLook)
    }
    this.isBusy.value = false
  }

  /** False when the server refused it. While it is away, the choice stays on the device, and is sent another time. */
  private async send(mode: ReaderThemeMode): Promise<boolean> {
    const key = this.unsentKey()
    this.storage.setString(key, mode)
    try {
      const { themeMode } = await this.api.updateThemeMode(mode)
      this.storage.remove(key)
      this.use(themeMode)
      return true
    } catch (thrown) {
      const failure = asFailure(thrown)
      // Whoever is signed in by now keeps the look that is there.
      if (failure instanceof Superseded) return true
      developerLog('SettingsController', '主题模式回写失败', failure)
      if (!failure.isServerAway) this.storage.remove(key)
      return failure.isServerAway
    }
  }

  private unsentKey = () => this.storage.accountKey('ui.theme_mode_unsent')

  private use(mode: ReaderThemeMode): void {
    this.mode.value = mode
    this.look.apply(mode)
  }
}
