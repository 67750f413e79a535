export function findChromium(): string | undefined
export function findFirefox(): string | undefined
export function findWebKit(): Record<'driver' | 'screen' | 'browser', string> | undefined
export const testBrowser: { readonly executablePath: string | undefined; readonly env: Record<string, string> }
