import type { Plugin } from 'vite'

/** The strict content security policy of the page as it ships; the development page needs Vite's own scripts. */
export function contentSecurity(): Plugin {
  let connect = "'self'"
  let scripts = "'self'"
  return {
    name: 'content-security',
    apply: 'build',
    configResolved(config) {
      const origin = config.env.VITE_API_BASE_URL
      if (origin) connect = `'self' ${origin}`
      // Builds that offer signing in with Apple need Apple's own script for it.
      if (config.env.VITE_APPLE_SERVICE_ID) scripts = "'self' https://appleid.cdn-apple.com"
    },
    transformIndexHtml() {
      const policy = [
        "default-src 'none'",
        `script-src ${scripts}`,
        "style-src 'self' 'unsafe-inline'",
        "font-src 'self'",
        `img-src 'self' blob: data: https:`,
        `media-src 'self' blob:`,
        `connect-src ${connect}`,
        "base-uri 'none'",
        "form-action 'none'",
      ].join('; ')
      return [
        { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content: policy }, injectTo: 'head-prepend' },
      ]
    },
  }
}
