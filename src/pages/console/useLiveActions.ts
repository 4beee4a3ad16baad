/*
 * Connects each button of a list row to what it opens: a broadcast, a recording, a round's result,
 * a report or the pages for entering results. A caller hands in `ask`, the chooser, and gets back
 * `run`, which looks up the handler for an action name from liveRows. `startLive` is also returned
 * by itself, for a live that begins without a row. Choices and confirmations come before any page
 * opens, and a dismissed one ends the action.
 */
import { PRODUCT_TYPE } from '@/api/codes'
import type { LiveSchedule } from '@/api/live'
import type { useChoice } from '@/composables/useChoice'
import { modal, toast } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { openBroadcast, openPlayback } from '@/services/openers'
import { isOn } from '@/utils/values'
import { type Action, roundInfo } from './liveRows'
import { hasDraft } from './resultDraft'

const MOST_CHANGES = 3
const [ONE, SEVERAL] = [1, 2]
const RESULTS = 'pages/users/live_open_card'

/** Where the buttons of the broadcaster's list lead. */
export function useLiveActions(ask: ReturnType<typeof useChoice>['ask']) {
  async function startLive(live: Parameters<typeof openBroadcast>[0]) {
    const content = '开启直播并录像，结束后自动保存并上传，是否开启？'
    if (await modal({ title: '提示', content })) void openBroadcast(live)
  }

  function play(row: LiveSchedule) {
    // A recording that is switched off ends in a notice, before any player opens.
    if (!isOn(row.display_status)) return void toast('视频录像已下架')
    void openPlayback({ ...row, product_type: row.product.product_type, video_url: row.record_url })
  }

  const openRound = (row: LiveSchedule, result_type: 1 | 2) =>
    openPage(`${RESULTS}/live_result`, { result_type, info: roundInfo(row) })

  const isLuckyBox = ({ product }: LiveSchedule) => Number(product.product_type) === PRODUCT_TYPE.luckyBox

  // `is_first` is 1 for a first entry and 2 for changing a published report. The head of the break
  // travels along as JSON.
  function openEntry(row: LiveSchedule, is_first: 1 | 2, enter_type?: typeof SEVERAL) {
    const { product_id, upload_time, product } = row
    const info = JSON.stringify({ product_id, upload_time, image: product.image, store_name: product.store_name })
    const kind = { fu_he_type: isLuckyBox(row) ? 1 : 0, enter_type }
    return openPage(`${RESULTS}/card_live_result`, { product_id, is_first, form_page_type: 1, info, ...kind })
  }

  async function enterCards(row: LiveSchedule) {
    const editors = await ask('录入结果', [
      { text: '单人录入（常用）', value: ONE },
      { text: '多人录入', value: SEVERAL },
    ])
    if (!editors) return
    if (editors === SEVERAL) return void openEntry(row, 1, SEVERAL)
    const { product_id } = row
    // Three answers matter here: true resumes the draft, false starts anew, and undefined means
    // the question was dismissed. Without a draft nothing is asked and the entry starts anew.
    const goesOn = hasDraft(product_id)
      ? await ask('录入结果', [
          { text: '重新录入', value: false },
          { text: '草稿继续', value: true },
        ])
      : false
    if (goesOn === undefined) return
    if (!goesOn) return void openEntry(row, 1)
    // A resumed draft skips the start page and opens the key list directly; the address names the
    // kind of product, and `get_storage` marks the draft.
    void openPage(`${RESULTS}/${isLuckyBox(row) ? 'carmi_fuhe_list' : 'carmi_list'}`, {
      product_id,
      is_first: 1,
      get_storage: 1,
    })
  }

  async function changeReport(row: LiveSchedule) {
    const wants = await ask('更多', [
      { text: '更改报告', value: true },
      { text: '取消', value: false },
    ])
    if (!wants) return
    if (Number(row.is_update_report) === MOST_CHANGES) {
      return void modal({ content: '拆卡报告只允许修改三次，无法再次修改', showCancel: false })
    }
    const content = '更改报告后已待发货商品将被撤回，如已发货商品无法撤回。多人录入卡密，只能由一人编辑，请确定操作者？'
    if (await modal({ title: '提示', content })) void openEntry(row, 2)
  }

  // The `Record` type demands a handler for each `Action`, so a new action without one fails to
  // compile.
  const actions: Record<Action, (row: LiveSchedule) => unknown> = {
    // The broadcast takes the product type at the top level and the schedule under another name
    // than the row has.
    live: (row) => startLive({ ...row, product_type: row.product.product_type, schedule_id: row.group_schedule_id }),
    playback: play,
    enterRound: (row) => openRound(row, 1),
    viewRound: (row) => openRound(row, 2),
    report: (row) =>
      openPage('pages/tear_down_card/tear_down_card_report', {
        product_id: row.product_id,
        type: isLuckyBox(row) ? 1 : 0,
      }),
    enterCards,
    change: changeReport,
  }
  return { startLive, run: (action: Action, row: LiveSchedule) => actions[action](row) }
}
