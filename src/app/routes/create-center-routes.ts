import { CreatorWorkArgs, CreatorWorkStatsArgs } from '../../common/route-arguments/create-center-routes'
import type { RoutesOf } from '../../navigation/route'

export const createCenterRoutes: RoutesOf<
  | '/create-center/drafts'
  | '/create-center/publish-flow'
  | '/create-center/update-serial'
  | '/create-center/selection'
  | '/create-center/creator-work-detail'
  | '/create-center/creator-work-stats'
> = {
  '/create-center/drafts': { load: () => import('../../pages/create-center/draft-box-page') },
  '/create-center/publish-flow': {
    load: () => import('../../pages/publish-flow/publish-flow-page'),
    address: ({ draftId }) => draftId,
  },
  '/create-center/update-serial': { load: () => import('../../pages/create-center/update-serial-page') },
  '/create-center/selection': { load: () => import('../../pages/create-center/selection-page') },
  '/create-center/creator-work-detail': {
    load: () => import('../../pages/create-center/work/work-page'),
    address: ({ workId, serialDraft }) => (workId ? new CreatorWorkArgs(workId, serialDraft === 'true') : null),
  },
  '/create-center/creator-work-stats': {
    load: () => import('../../pages/create-center/work-stats-page'),
    address: ({ workId }) => (workId ? new CreatorWorkStatsArgs(workId) : null),
  },
}
