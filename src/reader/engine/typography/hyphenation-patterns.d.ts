declare module 'hyphen/patterns/*.js' {
  const patterns: import('./word-breaks').HyphenationPatterns
  export default patterns
}
