import { sha256Hex } from '../digest'
import { AppEnvironment, buildEnvironment } from '../environment'

/** Keeps everything on the device apart from what builds for other servers have stored there. */
export const storageNamespace = (environment = buildEnvironment): string =>
  `${environment.channel}.${sha256Hex(AppEnvironment.source(environment))}`
