import type { CollectionPet } from '@/api/draws'
import { isOn } from '@/utils/values'

export const LEVELS = ['全部', 'SSR', 'SR', 'S', 'A', 'B']

const bySort = (a: CollectionPet, b: CollectionPet) =>
  Number(a.pet_sort) - Number(b.pet_sort) || Number(a.weight_rate) - Number(b.weight_rate)

/** One level's squads in their own order, or all as the server sends them; those that were had first, if so wished. */
export function shownPets(pets: CollectionPet[], level: string, litFirst: boolean): CollectionPet[] {
  const isIt = ({ pet_level }: CollectionPet) => pet_level?.toLowerCase() === level.toLowerCase()
  const rows = level === LEVELS[0] ? pets : pets.filter(isIt).sort(bySort)
  if (!litFirst) return rows
  return [...rows.filter(({ is_light }) => isOn(is_light)), ...rows.filter(({ is_light }) => !isOn(is_light))]
}
