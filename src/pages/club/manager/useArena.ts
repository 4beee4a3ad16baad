import { computed, ref } from 'vue'
import { type ArenaType, getBmgConfig } from '@/api/club'

const ARENAS: Record<string, ArenaType> = { 球员场: 'player', 球星值场: 'star' }
const NAMES = Object.keys(ARENAS)

/** The manager game is played for players and for star values; the server opens either, and records are kept apart. */
export function useArena() {
  const name = ref(NAMES[0]!)
  const names = ref<string[]>([])

  let isKnown = false
  /** Only where both are open there is a choice. */
  async function findArenas() {
    if (isKnown) return
    const { player_switch, star_switch } = (await getBmgConfig()).data
    const [hasPlayers, hasStars] = [Number(player_switch) > 0, Number(star_switch) > 0]
    names.value = hasPlayers && hasStars ? NAMES : []
    name.value = hasPlayers ? NAMES[0]! : NAMES[1]!
    isKnown = true
  }
  return { name, names, arena: computed(() => ARENAS[name.value]!), findArenas }
}

const ROOMS = ['', '篮球室', '更衣室', '茶水间', '健身房', '医疗室', '广播室']
export const roomName = (room: unknown) => `${ROOMS[Number(room)] ?? ''}号房`
