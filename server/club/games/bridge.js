/** What both games share: they tell the app what happens, are called by it, and ask their host who plays. */
const query = new URLSearchParams(location.search)
export const tell = (message) => parent.postMessage(message, '*')
export const act = (fun) => tell({ type: 'message', data: { name: 'postMessage', arg: { fun } } })

/** What the app may call. */
export const PlayerManager = {}
addEventListener('message', ({ source, data }) => {
  const name = source === parent && /^PlayerManager\.(\w+)$/.exec(data?.call)?.[1]
  if (name && Object.keys(PlayerManager).includes(name)) PlayerManager[name](data.argument)
})

export async function ask(more) {
  const { world } = document.documentElement.dataset
  const body = JSON.stringify({ token: query.get('token'), ...more })
  const reply = await fetch(`/outside/games/${world}`, { method: 'POST', body })
  return reply.json()
}
