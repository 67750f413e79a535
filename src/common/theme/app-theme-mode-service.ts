import { type ReadonlySignal, signal } from '@preact/signals'
import { find, service } from '../../core/registry'
import { type LocalStorageService, localStorageService } from '../../core/storage/local-storage-service'
import { type ThemeMode, VarnelTheme } from '../../ui/theme/theme'

const modes: readonly string[] = ['light', 'dark', 'system'] satisfies ThemeMode[]

const parseThemeMode = (text: string | null): ThemeMode => {
  const word = text?.trim().toLowerCase() ?? ''
  return modes.includes(word) ? (word as ThemeMode) : 'system'
}

/** The reader's choice between light, dark and what the device does. */
export class AppThemeModeService {
  private readonly current = signal<ThemeMode>('system')

  constructor(private readonly storage: LocalStorageService) {
    this.current.value = parseThemeMode(storage.getString('ui.theme_mode'))
    VarnelTheme.use(this.current.value)
  }

  get mode(): ReadonlySignal<ThemeMode> {
    return this.current
  }

  apply(mode: ThemeMode): void {
    if (mode === this.current.peek()) return
    this.current.value = mode
    VarnelTheme.use(mode)
    this.storage.saveUiThemeMode(mode)
  }
}

export const appThemeModeService = service(
  'AppThemeModeService',
  () => new AppThemeModeService(find(localStorageService)),
)
