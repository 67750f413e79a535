export { measureReaderTypographyBlockHeight } from './block-height'
export { ReaderTypographyBlock } from './typography-block'
