/**
 * The faces that a source edition can ask for inside its text. Each is followed by the paragraph's own, for letters it
 * doesn't have.
 */
export const readerSourceTypefaces = {
  monospace: 'monospace',
  serif: '"EB Garamond Variable"',
  sans_serif: 'sans-serif',
  'sans-serif': 'sans-serif',
  cursive: '"Dancing Script Variable"',
  blackletter: '"UnifrakturMaguntia"',
} as const
