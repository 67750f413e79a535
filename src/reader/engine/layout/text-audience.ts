import { createContext } from 'preact'
import type { BrowserText } from './browser-text'

/** Is handed every text that is typeset within it, when it is shown. */
export const TextAudience = createContext<((text: BrowserText) => void) | null>(null)
