// The development page that shows every component: /gallery.html, no part of the app that ships.
// ?theme=dark&lang=th&only=buttons opens one section as it is wanted.
import { render } from 'preact'
import { find } from '../../core/registry'
import { navigator } from '../../navigation/navigator'
import { NavigatorView } from '../../navigation/navigator-view'
import { PageController } from '../../navigation/page-controller'
import { pageModule } from '../../navigation/route'
import { listenToBackPresses } from '../../platform/back-press'
import { i18nService } from '../../text/i18n-service'
import { type ThemeMode, VarnelTheme } from '../../ui/theme/theme'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { Gallery } from './gallery'

const wanted = new URLSearchParams(location.search)
VarnelTheme.use((wanted.get('theme') ?? 'system') as ThemeMode)
await find(i18nService).ensureInitialized(wanted.get('lang') ?? 'zh-Hans')
VarnelTypographyState.follow()

// A page among pages, so that sheets and menus open over it as they do in the app.
const gallery = pageModule({
  page: () => <Gallery only={wanted.get('only')} />,
  controller: () => new PageController(),
})
const route = { name: '/gallery', transition: 'none', load: async () => gallery } as const
navigator.configure({ routes: [route], redirect: () => null, unknown: route.name })
void navigator.push(route.name)
listenToBackPresses(() => navigator.back())
render(<NavigatorView navigator={navigator} failed={() => null} />, document.getElementById('gallery')!)
