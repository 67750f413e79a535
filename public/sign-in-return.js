// Hands what a provider answered to the page that asked, and leaves no trace of it.
const channel = new BroadcastChannel('sign-in-return')
channel.postMessage(location.hash.slice(1))
history.replaceState(null, '', location.pathname)
window.close()
