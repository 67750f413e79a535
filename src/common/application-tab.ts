import { signal } from '@preact/signals'

export type ApplicationTab = 'home' | 'explore' | 'createCenter' | 'shelf' | 'profile'

/** The tab in front in the shell. A shell that opens starts at home; pages anywhere may lead to another. */
export const applicationTab = signal<ApplicationTab>('home')

/** The first tab shows what it was opened for: from now on there is time to fetch what readers mostly open next. */
export const hasFirstWords = signal(false)
