export { ReaderIncrementalScrollPage } from '../pagination/incremental-scroll-page'
export { ReaderScrollPlaceholder } from './scroll-placeholder'
export { ReaderScrollSlot } from './scroll-slot'
