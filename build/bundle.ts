/*
 * Finds the project's folder and walks a finished bundle along static imports, gathering the
 * chunks it reaches in one shared set.
 */
import { fileURLToPath } from 'node:url'
import type { Rolldown } from 'vite'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** A chunk and all that it needs at once. */
export function withImports(
  chunk: Rolldown.OutputAsset | Rolldown.OutputChunk | undefined,
  bundle: Rolldown.OutputBundle,
  found = new Set<Rolldown.OutputChunk>(),
) {
  if (chunk?.type === 'chunk' && !found.has(chunk)) {
    // Noted before going deeper, so chunks that import each other end the walk.
    found.add(chunk)
    for (const name of chunk.imports) withImports(bundle[name], bundle, found)
  }
  return [...found]
}
