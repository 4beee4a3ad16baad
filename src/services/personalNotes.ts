import { getStorage, setStorage } from '@/platform/storage'
import { uid } from '@/store/app'

interface Kept {
  /** What it is about; a newer note of the same takes its place. */
  about: string
  /** Whose it is; null for a guest, missing in his older ones. */
  uid?: number | null
  time: number
}

export const DAY = 86_400_000

/** Older versions have kept the number as a text. */
const isOf = (whose: number | null) => (note: Kept) => String(note.uid ?? null) === String(whose)

/**
 * Notes that outlive their page and the app, each with the user to whom it belongs: another user of the same phone neither
 * sees nor loses it. They are kept under one name in the storage, for a day where nothing else is said.
 */
export function personalNotes<T extends object>(name: string, lifetime = DAY) {
  type Note = T & Kept
  const stored = (): Note[] => {
    const kept = getStorage(name)
    return Array.isArray(kept) ? kept : []
  }
  const isCurrent = (note: Note) => note?.time > Date.now() - lifetime
  const all = () => stored().filter(isCurrent)
  const write = (notes: Note[]) => setStorage(name, notes.length ? notes : undefined)
  if (!stored().every(isCurrent)) write(all()) // what is over leaves the phone
  const replace = (whose: number | null, about: string, by: Note[] = []) =>
    write([...all().filter((note) => !isOf(whose)(note) || note.about !== about), ...by])
  const notesOf = (whose: number | null): Note[] => all().filter(isOf(whose))
  return {
    all: () => notesOf(uid.value),
    find: (about: string, whose = uid.value) => notesOf(whose).find((note) => note.about === about),
    /** `whose`: of an answer, who had asked. Gives what drops it again, also when another user has come meanwhile. */
    keep(about: string, note: T, whose = uid.value) {
      replace(whose, about, [{ ...note, about, uid: whose, time: Date.now() }])
      return () => replace(whose, about)
    },
    drop: (about: string) => replace(uid.value, about),
  }
}
