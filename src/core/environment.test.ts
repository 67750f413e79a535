import { describe, expect, it } from 'vitest'
import { AppEnvironment, isRollingTestEnvironment } from './environment'
import { storageNamespace } from './storage/storage-namespace'

const environment = (apiBaseUrl: string) => ({ channel: 'beta', apiBaseUrl })

describe('the server address of a build', () => {
  it.each([
    ['https://books.example.com', []],
    ['https://books.example.com:8443/', []],
    ['https://books.example.com/api', ['app_source_invalid']],
    ['https://books.example.com?x', ['app_source_invalid']],
    ['https://me@books.example.com', ['app_source_invalid']],
    [' https://books.example.com', ['app_source_invalid']],
    ['books.example.com', ['app_source_invalid']],
    ['https://api.varnel.example', ['app_source_mismatch']],
    ['http://localhost:8080', ['api_url_https_required', 'api_url_local_host']],
    ['https://reader.local', ['api_url_local_host']],
    ['https://server', ['api_url_local_host']],
    ['https://10.0.0.5', ['api_url_private_address']],
    ['https://169.254.1.1', ['api_url_private_address']],
    ['https://172.16.0.1', ['api_url_private_address']],
    ['https://172.31.255.255', ['api_url_private_address']],
    ['https://172.15.0.1', []],
    ['https://172.32.0.1', []],
    ['https://100.64.0.1', []],
    ['https://[fd12::1]', ['api_url_private_address']],
    ['https://[fe80::1%25en0]', ['api_url_private_address']],
    ['https://[::ffff:192.168.1.1]', ['api_url_private_address']],
    ['https://[2001:db8::1]:8443', []],
  ])('%s: %j', (address, findings) => {
    expect(AppEnvironment.validate(environment(address))).toEqual(findings)
  })

  it('keeps the storage of another server apart, however the same address is written', () => {
    const namespaces = ['https://a.example', 'HTTPS://A.example:443/', 'https://a.example:444'].map((address) =>
      storageNamespace(environment(address)),
    )
    expect(namespaces[0]).toBe('beta.38612c965a9c4c35d713439919804ad960eb54d0ad41b4362ffd85343d4bbb4f')
    expect([namespaces[1] === namespaces[0], namespaces[2] === namespaces[0]]).toEqual([true, false])
  })
})

it('refuses a build under another package name, after what is wrong with its address', () => {
  const check = (address: string, name: string) => () =>
    AppEnvironment.validateBuild(environment(address), name, 'android')
  expect(check('https://books.example.com', AppEnvironment.packageId('android', 'beta'))).not.toThrow()
  expect(check('http://server', 'another.app')).toThrow(
    /^api_url_https_required,api_url_local_host,app_package_mismatch$/,
  )
})

it.each([
  ['https://beta.test.example', true],
  [`https://${'a'.repeat(31)}.test.example`, true],
  [`https://${'a'.repeat(32)}.test.example`, false],
  ['https://Beta.test.example', false],
  ['https://a.b.test.example', false],
  ['https://beta.test.example/', false],
  ['https://beta-test.example', false],
  ['http://beta.test.example', false],
])('%s is a test origin: %s', (origin, expected) =>
  expect(isRollingTestEnvironment(origin, 'test.example')).toBe(expected),
)
