/** With what writing to us begins. */
export class FeedbackArgs {
  constructor(
    readonly category: 'content' | 'translation',
    readonly message: string | null,
  ) {}
}

/** A picture of which the reader chooses a part. */
export class AvatarCropArgs {
  constructor(readonly picture: Blob) {}
}

declare module '../../navigation/route' {
  interface RouteArguments {
    '/profile/profile-edit': undefined
    '/profile/profile-edit/avatar-crop': AvatarCropArgs
    '/profile/feedback': FeedbackArgs | undefined
    '/profile/settings': undefined
    '/profile/settings/language': undefined
    '/profile/settings/reading-preferences': undefined
    '/profile/settings/notifications': undefined
    '/profile/settings/privacy': undefined
    '/profile/settings/account-security': undefined
    '/profile/settings/account-security/bind-identity': undefined
    '/profile/settings/account-security/change-password': undefined
  }
}
