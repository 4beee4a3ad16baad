import { computed, type Ref, ref, shallowRef, watch } from 'vue'
import {
  getPlayMethod,
  getStarClubHomeInfo,
  type PlayMethod,
  type StarClubHomeInfo,
  startGameRequest,
  startTrain,
  stopTrain,
} from '@/api/club'
import { useDeed } from '@/composables/useDeed'
import { useRecord } from '@/composables/useRecord'
import { toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { tabBadges } from '@/platform/tabBadges'
import { pause } from '@/utils/time'
import { useCountdowns } from './useCountdowns'

type Numbers<T> = { [K in keyof T]: T[K] extends unknown[] ? T[K] : number }
/** The server writes them as texts too. */
const numbers = <T extends object>(record: T) =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [name, Array.isArray(value) ? value : Number(value) || 0]),
  ) as Numbers<T>

export type ClubState = Numbers<StarClubHomeInfo>

/** What the user has just won. */
export interface Gain {
  kind: 'players' | 'stars'
  value: number
  /** Star values on top of it. */
  extra: number
  /** Another training may begin at once. */
  goesOn: boolean
}

const CLUB_TAB = 3
/** Or has trained, and its star values wait. */
const TRAINS = 1
const SCORES_SHOWN = 1200
/** Seconds until the next look for a round of the manager game, when none is announced. */
const BETWEEN_ROUNDS = 5

const homeRecord = async () => numbers((await getStarClubHomeInfo()).data.data)

/** The user's club. Only the server's record says how things stand: it is asked for at each show and when a time is over. */
export function useClub(isSeen: Ref<boolean>, showScores: (gain: Numbers<TrainGain>) => void) {
  const { record: club, problem, load: loadClub, renew } = useRecord(homeRecord, true)
  const rules = shallowRef<Partial<Numbers<PlayMethod>>>({})
  /** Without them the club works as well. */
  async function loadRules() {
    const reply = await getPlayMethod().catch(() => undefined)
    if (reply) rules.value = numbers(reply.data.data)
  }
  const load = () => Promise.all([loadClub(), loadRules()])
  onShow(load)

  const { countdown, turn } = useCountdowns(isSeen)
  const training = countdown(loadClub)
  const offer = countdown(loadClub)
  const round = countdown(loadRules)
  const joined = computed(() => club.value?.start_status === 1)
  watch(club, (now) => {
    if (!now) return
    training.start(now.train_remain_time)
    offer.start(now.bind_remain_time)
    if (joined.value) delete tabBadges[CLUB_TAB]
  })
  watch(rules, ({ manager_time }) => round.start(manager_time || BETWEEN_ROUNDS))

  const gain = ref<Gain>()
  const tellsGain = ref(false)
  function tell(won: Gain) {
    gain.value = won
    tellsGain.value = true
  }
  const { run: join } = useDeed({
    about: () => 'join the club',
    send: () => startGameRequest.answer(),
    proof: { isDone: async () => (await homeRecord()).start_status === 1 },
    success: '已开启',
    show: () => tell({ kind: 'players', value: 1, extra: 0, goesOn: false }),
    unknown: { text: '网络异常，请稍后查看是否已开启' },
    /** Joined on another phone: the club that comes now says enough. */
    refused: ({ message }) => message.includes('游戏已经开始'),
    renew,
  })

  const { run: train } = useDeed({
    about: () => 'train',
    problem: () => (club.value?.player_num ? undefined : '你已失去所有球员，可通过任务重新获得'),
    send: () => startTrain.answer(),
    proof: { isDone: async () => (await homeRecord()).train_status === TRAINS },
    success: '已开始训练',
    show: () => {}, // the ground shows it
    unknown: { text: '网络异常，请稍后查看是否已开始训练' },
    renew,
  })

  const { run: collect, busy: collects } = useDeed({
    about: () => 'collect star values',
    send: () => stopTrain.answer(),
    proof: { isDone: async () => (await homeRecord()).train_status !== TRAINS },
    success: '已领取球星值',
    async show(data) {
      if (!data) {
        void renew()
        return void toast('已领取球星值')
      }
      const result = numbers(data.data)
      showScores(result)
      await pause(SCORES_SHOWN)
      const { train_point: value, train_critical_point: extra, continue_train } = result
      tell({ kind: 'stars', value, extra, goesOn: continue_train === 1 })
    },
    unknown: { text: '网络异常，请稍后查看是否已领取' },
    // After a success the players stay until their scores were seen.
    refused() {
      void renew()
      return false
    },
  })

  return {
    club,
    rules,
    problem,
    load,
    joined,
    training,
    offer,
    round,
    turn,
    gain,
    tellsGain,
    join,
    train,
    collect,
    collects,
  }
}
type TrainGain = Awaited<ReturnType<typeof stopTrain>>['data']['data']
