export {}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/create-center/drafts': undefined
    '/create-center/publish-flow': undefined
    '/create-center/update-serial': undefined
    '/create-center/selection': undefined
    '/create-center/creator-work-detail': undefined
    '/create-center/creator-work-stats': undefined
  }
}
