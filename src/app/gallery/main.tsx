// The development page that shows every component: /gallery.html, no part of the app that ships.
// ?theme=dark&lang=th&only=buttons opens one section as it is wanted.
import { render } from 'preact'
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'
import { type ThemeMode, VarnelTheme } from '../../ui/theme/theme'
import { VarnelTypographyState } from '../../ui/type/typography-state'
import { Gallery } from './gallery'

const wanted = new URLSearchParams(location.search)
VarnelTheme.use((wanted.get('theme') ?? 'system') as ThemeMode)
await find(i18nService).ensureInitialized(wanted.get('lang') ?? 'zh-Hans')
VarnelTypographyState.follow()
render(<Gallery only={wanted.get('only')} />, document.getElementById('gallery')!)
