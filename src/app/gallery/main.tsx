// The development page that shows every component: /gallery.html, no part of the app that ships.
// ?theme=dark&lang=th&only=buttons opens one section as it is wanted.
import { render } from 'preact'
import { find, provide } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { PageController } from '../../navigation/page-controller'
import { pageModule } from '../../navigation/route'
import { listenToBackPresses } from '../../platform/back-press'
import { loadTextAsset } from '../../platform/text-asset'
import { i18nService, VarnelI18nService } from '../../text/i18n-service'
import { type ThemeMode, VarnelTheme } from '../../ui/theme/theme'
import { VarnelToastHost } from '../../ui/toast/toast-host'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { Gallery, languages } from './gallery'

const wanted = new URLSearchParams(location.search)
VarnelTheme.use((wanted.get('theme') ?? 'system') as ThemeMode)
// Arabic has no texts. Here English ones stand in, set as Arabic is.
const load = (path: string) => loadTextAsset(path.replace(/ar\.json$/, 'en.json'))
provide(i18nService, new VarnelI18nService(load, languages))
await find(i18nService).ensureInitialized(wanted.get('lang') ?? 'zh-Hans')
VarnelTypographyState.follow()

// A page among pages, so that sheets and menus open over it as they do in the app.
const gallery = pageModule({
  page: () => <Gallery only={wanted.get('only')} />,
  controller: (_args: unknown) => new PageController(),
})
const routes = { '/': { transition: 'none' } } as const
navigator.configure({ routes, load: async () => ({ default: gallery }), redirect: () => null, unknown: '/' })
void navigator.push('/')
listenToBackPresses(() => navigator.back())
render(
  <>
    <NavigatorView navigator={navigator} failed={() => null} />
    <VarnelToastHost />
  </>,
  document.getElementById('gallery')!,
)
