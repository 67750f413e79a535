/** How a service is made when someone first asks for it. Declared beside the service's class. */
export interface ServiceKey<T> {
  readonly name: string
  readonly create: () => T
}

const services = new Map<ServiceKey<unknown>, unknown>()

export function service<T>(name: string, create: () => T): ServiceKey<T> {
  return { name, create }
}

/** The one instance of a service, made on the first call and kept for the life of the page. */
export function find<T>(key: ServiceKey<T>): T {
  if (!services.has(key)) services.set(key, key.create())
  return services.get(key) as T
}

/** The instance if it was made before, for callers that must not create the service. */
export const findExisting = <T>(key: ServiceKey<T>): T | null => (services.get(key) as T | undefined) ?? null

/** Start-up hands over what it made itself; tests hand over their stand-ins. */
export function provide<T>(key: ServiceKey<T>, instance: T): T {
  services.set(key, instance)
  return instance
}

export const forgetAllServices = () => services.clear()
