import { developerLog } from '../../../core/developer-log'

type BlockParts = typeof import('./block-parts')

let known: BlockParts | null = null

/** What measures and draws tables, links and set pieces; none as long as no chapter with one was prepared. */
export const knownBlockParts = (): BlockParts | null => known

/** Where they can't be fetched, blocks are read as plain text. */
export async function bringBlockParts(): Promise<void> {
  try {
    known ??= await import('./block-parts')
  } catch (thrown) {
    developerLog('bringBlockParts', 'Blocks are shown as text', thrown)
  }
}
