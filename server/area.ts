import type { Hono } from 'hono'
import type { State } from './state'

/** A part of the API: adds its paths and works on its part of the state. */
export type Area = (app: Hono, state: State) => void
