import { computed } from 'vue'
import { type ConsumePlayerTask, getConsumePlayerTaskList, type TaskType } from '@/api/club'
import { useCountdown } from '@/composables/useCountdown'
import { useRecord } from '@/composables/useRecord'
import { onHide, onShow } from '@/platform/pages'
import { two } from '@/utils/time'

export const isClaimable = ({ task_status }: ConsumePlayerTask) => Number(task_status) === 1

/** "2天03:04:05"; without days when there are none, and with single zeros once it is over. */
export function timeLeft(seconds: number): string {
  if (seconds <= 0) return '0:0:0'
  const days = Math.floor(seconds / 86_400)
  const clock = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60].map(two).join(':')
  return days ? `${days}天${clock}` : clock
}

/** What spending wins in a week or a month. Its time runs while the page is in sight; at its end the next ones come. */
export function useTasks(task_type: TaskType) {
  let isSeen = false
  const { left, start, stop } = useCountdown(() => load())
  function run(seconds: number) {
    stop()
    left.value = seconds
    if (seconds > 0 && isSeen) start(seconds)
  }

  const { record, problem, load, renew } = useRecord(async () => {
    const { data } = await getConsumePlayerTaskList({ task_type })
    run(Number(data.countdown) || 0)
    return data
  })
  onShow(() => {
    isSeen = true
    void load()
  })
  onHide(() => {
    isSeen = false
    stop()
  })

  const tasks = computed(() => record.value?.taskList ?? [])
  return {
    task_type,
    record,
    problem,
    load,
    renew,
    tasks,
    hasReward: computed(() => tasks.value.some(isClaimable)),
    clock: computed(() => timeLeft(left.value)),
  }
}
