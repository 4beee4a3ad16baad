import { getStorage, setStorage } from '@/platform/storage'
import { uid } from '@/store/app'

interface Kept {
  /** What it is about; a newer note of the same takes its place. */
  about: string
  /** Whose it is; missing in those of a guest. */
  uid?: number
  time: number
}

export const DAY = 86_400_000

/**
 * Notes that outlive their page and the app, each with the user to whom it belongs: another user of the same phone neither
 * sees nor loses it. They are kept under one name in the storage, for a day where nothing else is said.
 */
export function personalNotes<T extends object>(name: string, lifetime = DAY) {
  type Note = T & Kept
  const owner = () => uid.value ?? undefined
  const all = () => {
    const kept = getStorage(name)
    return Array.isArray(kept) ? kept.filter((note: Note) => note?.time > Date.now() - lifetime) : []
  }
  const isMine = (note: Note) => note.uid === owner()
  function drop(about: string, then: Note[] = []) {
    const notes = [...all().filter((note: Note) => !isMine(note) || note.about !== about), ...then]
    setStorage(name, notes.length ? notes : undefined)
  }
  const mine = (): Note[] => all().filter(isMine)
  return {
    all: mine,
    find: (about: string) => mine().find((note) => note.about === about),
    keep: (about: string, note: T) => drop(about, [{ ...note, about, uid: owner(), time: Date.now() }]),
    drop: (about: string) => drop(about),
  }
}
