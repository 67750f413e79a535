import { AppEnvironment, buildEnvironment } from './environment'

/** A test origin is one name below the domain where servers under test stand. */
export function isRollingTestEnvironment(origin: string, testDomain = import.meta.env.VITE_TEST_DOMAIN): boolean {
  const [, domain] = /^https:\/\/[a-z0-9][a-z0-9-]{0,30}\.(.+)$/.exec(origin) ?? []
  return domain !== undefined && domain === testDomain
}

/** Servers under test also offer what no published server promises yet. */
export const unpublishedContractsEnabled = isRollingTestEnvironment(AppEnvironment.source(buildEnvironment))
