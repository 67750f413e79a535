// `npm start`: the app with the local server behind it, on one address.
import './install.mjs'

const { createServer } = await import('vite')
const server = await createServer({
  // Only somebody at a terminal waits for a browser to open.
  server: { host: process.env.HOST ?? 'localhost', open: process.stdout.isTTY },
})
await server.listen()
server.printUrls()
server.bindCLIShortcuts({ print: true })
