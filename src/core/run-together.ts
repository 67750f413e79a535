import { untracked } from '@preact/signals'
import { presentAccount } from './present-account'

/** Does something once for all who ask for it while it is under way; for another account it begins anew. */
export function runTogether<T>(work: () => Promise<T>): () => Promise<T> {
  let underWay: { readonly account: string; readonly result: Promise<T> } | null = null
  return () => {
    const account = untracked(presentAccount)
    if (underWay?.account === account) return underWay.result
    const result = work().finally(() => {
      if (underWay === run) underWay = null
    })
    const run = { account, result }
    underWay = run
    return result
  }
}
