import { AppEnvironment, buildEnvironment } from '../core/environment'
import { runtimePath } from '../net/runtime-path'
import { ignoreFailure } from '../platform/failure'
import { httpTransport } from '../platform/http'
import type { HttpAnswer, HttpTransport } from '../platform/http-transport'
import { readPackageInfo } from '../platform/package-info'

export interface AskedServer {
  /** What the build says of itself with each request. */
  readonly headers: Readonly<Record<string, string>>
  /** Where the first request is that for which environment the server is: it takes the answer that is on its way. */
  readonly transport: HttpTransport
}

/**
 * Every other request waits for this answer, so it is asked for while most of the app's code is still on its way. Refuses
 * a misconfigured build before that.
 */
export async function askWhichServer(): Promise<AskedServer> {
  const { packageName, platform, version, buildNumber } = await readPackageInfo()
  AppEnvironment.validateBuild(buildEnvironment, packageName, platform)
  const headers = {
    'X-App-Channel': buildEnvironment.channel,
    'X-App-Version': version,
    'X-App-Build': buildNumber,
    'X-App-Platform': platform,
  }
  const url = AppEnvironment.source(buildEnvironment) + runtimePath
  const question = { method: 'GET', url, headers: new Headers({ Accept: 'application/json', ...headers }) }
  let answer: Promise<HttpAnswer> | null = httpTransport(question)
  answer.catch(ignoreFailure)
  const transport: HttpTransport = (request) => {
    const asked = answer ?? httpTransport(request)
    answer = null
    return asked
  }
  return { headers, transport }
}
