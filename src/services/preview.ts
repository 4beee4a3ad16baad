/** What a list knew of the thing that was tapped: the page that opens shows it until its own record arrives. */
const kept = new Map<string, unknown>()
const MOST = 30

export function keepPreview(kind: string, id: unknown, item: unknown): void {
  const key = `${kind}:${id}`
  kept.delete(key)
  kept.set(key, item)
  if (kept.size > MOST) kept.delete(kept.keys().next().value!)
}

export const previewOf = <T>(kind: string, id: unknown): T | undefined => kept.get(`${kind}:${id}`) as T | undefined
