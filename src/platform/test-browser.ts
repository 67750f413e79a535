// For browser tests: what a page cannot do to its own browser.

import { cdp } from 'vitest/browser'

/** Sends a command of the browser's debugging protocol. */
export const commandBrowser = (method: string, parameters: object): Promise<void> =>
  (cdp() as unknown as { send(method: string, parameters: object): Promise<void> }).send(method, parameters)

/** Without motion nobody need wait for it. An empty text gives the device's own setting back. */
export const reduceMotion = (value: 'reduce' | ''): Promise<void> =>
  commandBrowser('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value }] })
