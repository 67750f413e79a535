export { ReaderIncrementalScrollPage } from '../pagination/incremental-scroll-page'
export { ReaderScrollPlaceholder, ReaderScrollSlot } from './scroll-slot'
