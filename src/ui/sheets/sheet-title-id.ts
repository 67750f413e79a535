import { createContext } from 'preact'

/** The id by which a sheet is named to screen readers; its title carries it. */
export const SheetTitleId = createContext<string | undefined>(undefined)
