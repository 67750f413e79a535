import type { Area } from '../area'
import { requiredAccount } from '../request'

export const clientArea: Area = (app, state) => {
  app.get('/api/v1/client/runtime', (c) => c.json(state.runtime))

  app.get('/api/v1/client/app-update', (c) => {
    const offer = state.newestVersion
    const known = Number(c.req.query('version_code'))
    return c.json(
      offer && offer.version_code > known ? { update_available: true, ...offer } : { update_available: false },
    )
  })

  app.post('/api/v1/client/app-update/download-link', (c) => {
    requiredAccount(c, state)
    const { newestVersion } = state
    return c.json({ download_url: newestVersion?.download_url ?? newestVersion?.url ?? '' })
  })

  app.get('/api/v1/client/version', (c) => c.json({ revision: state.revision }))
}
