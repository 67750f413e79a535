import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

type Settings = Readonly<Record<string, string | undefined>>

/** What the page may load and whom it may talk to. Of scripts in the page itself only these may run. */
export function contentPolicy(settings: Settings, ownScripts: readonly string[] = []): string {
  const server = settings.VITE_API_BASE_URL ?? ''
  const pictures = settings.VITE_PICTURE_HOSTS ?? ''
  const fonts = settings.VITE_FONT_CATALOG ? new URL(settings.VITE_FONT_CATALOG).origin : ''
  // Builds that offer signing in with Apple need Apple's own script for it.
  const apple = settings.VITE_APPLE_SERVICE_ID ? 'https://appleid.cdn-apple.com' : ''
  const rules = {
    'default-src': "'none'",
    'script-src': ["'self'", ...ownScripts.map(digestOf), apple].join(' '),
    'style-src': "'self' 'unsafe-inline'",
    'font-src': "'self'",
    'img-src': `'self' blob: data: ${server} ${pictures}`,
    'manifest-src': "'self'",
    'media-src': "'self' blob:",
    // The app keeps copies of the pictures that it shows, and has to read them for that.
    'connect-src': `'self' ${server} ${pictures} ${fonts}`,
    'base-uri': "'none'",
    'form-action': "'none'",
  }
  return Object.entries(rules)
    .map(([name, sources]) => `${name} ${sources}`.trim())
    .join('; ')
}

const digestOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/** What only the server can say of a page; the README asks for the same wherever the app is put. */
const headers = {
  'Content-Security-Policy': "frame-ancestors 'none'",
  'X-Content-Type-Options': 'nosniff',
  'Referrer-Policy': 'strict-origin-when-cross-origin',
}

/** The strict security policy of the page as it ships; the development page needs Vite's own scripts. */
export function contentSecurity(): Plugin {
  let settings: Settings = {}
  return {
    name: 'content-security',
    configResolved({ env }) {
      settings = env
    },
    configurePreviewServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        for (const [name, value] of Object.entries(headers)) response.setHeader(name, value)
        // The window of a provider must stay in touch with the page that opened it, also once it leads back to us.
        const isReturn = request.url?.startsWith('/sign-in-return') ?? false
        if (!isReturn) response.setHeader('Cross-Origin-Opener-Policy', 'same-origin-allow-popups')
        next()
      })
    },
    transformIndexHtml: {
      // Others may still change what stands in the page.
      order: 'post',
      handler(html, { server }) {
        if (server) return []
        const ownScripts = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(([, script]) => script ?? '')
        const attrs = { 'http-equiv': 'Content-Security-Policy', content: contentPolicy(settings, ownScripts) }
        return [{ tag: 'meta', attrs, injectTo: 'head-prepend' }]
      },
    },
  }
}
