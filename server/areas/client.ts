import type { Area } from '../area'

export const clientArea: Area = (app, state) => {
  app.get('/api/v1/client/runtime', (c) => c.json(state.runtime))
}
