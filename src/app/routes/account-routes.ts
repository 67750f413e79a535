import type { RoutesOf } from '../../navigation/route'
import { placeholder } from './placeholder'

export const accountRoutes: RoutesOf<'/login' | '/login/password-recovery' | '/onboarding' | '/safety'> = {
  '/login': { load: () => import('../../pages/sign-in/auth-login-page'), guests: true },
  '/login/password-recovery': { load: () => import('../../pages/sign-in/password-recovery-page'), guests: true },
  '/onboarding': { ...placeholder, transition: 'none' },
  '/safety': { load: () => import('../../pages/safety/safety-page') },
}
