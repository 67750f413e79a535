/** How bright the screen is while the app shows, from 0 to 1. The device's own setting stays as it is. */
export interface WindowBrightness {
  /** What the device itself has set. */
  system(): Promise<number>
  set(brightness: number): Promise<void>
  /** Gives the screen back to the device. */
  reset(): Promise<void>
}

/** A browser has no say in it: only a phone's shell brings one. */
export const windowBrightness: WindowBrightness | null = null
