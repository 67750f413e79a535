// `npm start`: the app with the local server behind it, on one address.
import './install.mjs'

const { createServer } = await import('vite')
const server = await createServer({ server: { host: process.env.HOST ?? 'localhost' } })
await server.listen()
server.printUrls()
server.bindCLIShortcuts({ print: true })
