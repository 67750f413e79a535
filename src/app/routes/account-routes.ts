import type { RoutesOf } from '../../navigation/route'

export const accountRoutes: RoutesOf<'/login' | '/login/password-recovery' | '/onboarding' | '/safety'> = {
  '/login': { load: () => import('../../pages/sign-in/auth-login-page'), guests: true },
  '/login/password-recovery': { load: () => import('../../pages/sign-in/password-recovery-page'), guests: true },
  '/onboarding': { load: () => import('../../pages/onboarding/onboarding-page'), transition: 'none' },
  '/safety': { load: () => import('../../pages/safety/safety-page') },
}
