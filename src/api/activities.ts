/*
 * Names the server's calls for flash sales, boxes, repeated cards and games as typed functions.
 * Each constant made by get or post binds one path to the shape of its arguments and answer. A few
 * plain functions sit on top and only reorder arguments, take an id out of a record or choose
 * between two requests. Where a path has ':id', the bound function takes that id first. No state
 * is kept here.
 */
import { get, guest, guestList, type Id, type Plain, post } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Flash sales

type FlashSale = { random_sec_kill_id: Id }
/**
 * Needs two ids: the first belongs to the path, while random_sec_kill_id travels beside it and
 * names the sale.
 */
export const randomSeckillDetail = get<(id: Id, sale: FlashSale) => Plain & { product_random_sec_kill_info: Plain }>(
  'store/product/randomSeckill/detail/:id',
  guest,
)
export const userSecKill = post<(sale: FlashSale) => void>('activity/userSecKill')
/**
 * Takes the same argument as userSecKill but posts to a path of its own, so the compiler will not
 * notice if the two are swapped.
 */
export const usernewSecKill = post<(sale: FlashSale) => void>('activity/userGuideSecKill')
export const getTimedetail = get<(sale: FlashSale) => { expire_time: number }>('activity/currentTimesInfo')
export const reddot = get<() => { count: number }>('activity/readFlag')
export const randomSeckillList = get<(record: Plain) => Plain>('store/product/randomSeckill/lst')
export const seckillCategory = get<(record: Plain) => Plain>('store/product/randomSeckill/category', guest)
/**
 * The first argument is ignored; the record has to come second.
 */
export const randomSeckillCategory = (_: unknown, record: Plain) => seckillCategory(record)
export const userrandomRecord = get<(record: Plain) => Plain>('activity/randomRecord')
/**
 * The last part of the path picks the text; kabaorule reads another one under the same
 * activity/ruleDesc.
 */
export const miaoshasm = get<() => Plain>('activity/ruleDesc/random_sec_kill_explain')
export const awardProduct = get<(record: Plain) => Plain>('activity/awardProduct')
export const shipin = post<(record: Plain) => Plain>('activity/browseAd')
/**
 * Its path, activity/takeAward, differs from the activity/take_award of getGrade: two separate
 * calls in spite of the likeness.
 */
export const tiqu = post<(record: Plain) => Plain>('activity/takeAward')

// Blind boxes

export const getMangheList = get<(query: Plain) => Plain>('store/product/manghe/list', guest)
export const getMangheDetail = get<(id: Id, query: Plain) => Plain>('store/product/manghe/detail/:id', guest)
export const getMangheDetailRate = get<(id: Id, query: Plain) => Plain>('store/product/manghe/detail_rate/:id', guest)
export const getMangheTalkList = get<(query: Plain) => Plain>('store/product/manghe/talk_list', guest)
/** The request behind `kabaodetail`. */
export const getCardBag = get<(id: Id, query: Plain) => Plain>('store/product/manghe/card_bag_detail/:id')
/**
 * Takes the id from the query for the path and passes the query on whole, with the id still in it.
 */
export const kabaodetail = (query: Plain & { id: Id }) => getCardBag(query.id, query)
/** The requests behind `openManghe`. */
export const openOwnManghe = post<(boxId: Id, record: Plain) => Plain>('store/product/manghe/open/:id')
/**
 * Has no id in its path, so the record must carry all that the server needs to know.
 */
export const openShareManghe = post<(record: Plain) => Plain>('store/product/manghe/openShareManghe')
/**
 * Compares as text, so 12 and '12' are the same box and go to the shared call, which does not get
 * boxId. A missing shareId, or one for another box, opens boxId itself.
 */
export const openManghe = (boxId: Id, shareId: Id | undefined, record: Plain) =>
  shareId && String(shareId) === String(boxId) ? openShareManghe(record) : openOwnManghe(boxId, record)
/**
 * Unlike openOwnManghe it passes guest and takes no record, only the box.
 */
export const tryOpenManghe = post<(boxId: Id) => Plain>('store/product/manghe/try_open/:id', guest)
export const getTimeDown = get<() => Plain>('store/product/manghe/recordHandMangheTime', guest)
export const getPercentList = get<() => Plain>('store/product/manghe/return_list')
export const boxProductList = post<(record: Plain) => Plain>('box/boxProductList')
/**
 * Calls here that answer with a bare array pass guestList; those that pass guest answer with a
 * record.
 */
export const activityList = get<() => { product_id: Id }[]>('activity/lst2', guestList)
export const storeTemp = get<(record: Plain) => Plain>('user/store_temp')
export const xkhfList = get<(record: Plain) => Plain>('xkhf/lst', guest)
export const openXkhf = post<(id: Id, record: Plain) => Plain>('store/product/manghe/xkhf_open/:id')
/**
 * The id for the path comes out of the record, which is still sent in full.
 */
export const xkhfOpen = (record: { xkhf_manghe_id: Id } & Plain) => openXkhf(record.xkhf_manghe_id, record)

// Do-it-yourself boxes

export const diyCategory = get<(query: Plain) => Plain>('store/product/manghe_diy/category', guest)
export const getAllDivManghe = get<(query: Plain) => Plain>('store/product/manghe_diy/get_all', guest)
export const getMyDivManghe = get<() => Plain>('store/product/manghe_diy/get_my_diy')
/**
 * Takes no id, unlike getMangheDetail, so a caller cannot choose which box it describes.
 */
export const getDivMangheDetail = get<() => Plain>('store/product/manghe_diy/detail')
export const divManghe = post<(record: Plain) => Plain>('store/product/manghe_diy/diy')
/**
 * Posts nothing, while divManghe on the line before needs a record.
 */
export const createDivManghe = post<() => Plain>('store/product/manghe_diy/create_diy_product')

// Repeated cards

export const findRepeatCardList = get<() => Plain[]>('user/userRepeatCard/findRepeatCardList', guestList)
export const findMyRepeatCardList = get<() => Plain[]>('user/userRepeatCard/findMyRepeatCardList', guestList)
export const mangheRepeatCardNum = get<(id: Id, record: Plain) => Plain>(
  'user/userRepeatCard/findMangheRepeatCardNum/:id',
)
/**
 * Turns the arguments round: callers give the record first, the request wants the id first.
 * receiveRepeatCard does the same.
 */
export const findMangheRepeatCardNum = (record: Plain, id: Id) => mangheRepeatCardNum(id, record)
export const receiveCard = post<(id: Id, record: Plain) => Plain>('user/userRepeatCard/receive/:id')
/**
 * The id stands last so that callers may leave it out; the request then gets the default instead.
 */
export const receiveRepeatCard = (record: Plain, id: Id = '') => receiveCard(id, record)
/**
 * Cards from a share are claimed by the record alone, without an id in the path.
 */
export const receiveShareRepeatCard = post<(record: Plain) => Plain>('user/userRepeatCard/shareGetCard')

// Games and gifts

export const userDiceInfo = get<(query?: Plain) => Plain>('user/userDice/user_dice_info')
export const dicePoolInfo = get<(query?: Plain) => Plain>('user/userDice/dice_pool_info')
export const diceRewardDesc = get<(query?: Plain) => Plain>('user/userDice/dice_reward_desc')
/**
 * The three dice calls above only read; this one and rewardZillionaire post, so they should not be
 * repeated as freely as a read.
 */
export const userDice = post<(record?: Plain) => Plain>('user/userDice/user_dice')
export const rewardZillionaire = post<(record?: Plain) => Plain>('user/userDice/reward_zillionaire')
/**
 * The argument is the activity's id, but the answer holds a different one, product_assist_set_id.
 */
export const initiateAssistApi = post<(activity: Id) => { product_assist_set_id: Id }>(
  'store/product/assist/create/:id',
)
export const CelebrationGrade = get<() => Plain>('activity/grade_info')
export const getGrade = post<(record: Plain) => Plain>('activity/take_award')
export const kabaorule = get<(record: Plain) => Plain>('activity/ruleDesc/talk_card_bag_explain')
export const receiveFlag = get<(record: Plain) => Plain>('activity/receiveFlag')
export const talkDrawCardBag = post<(record: Plain) => Plain>('activity/talkDrawCardBag')
export const userTask = get<() => Plain>('userTask/lst')
export const drawEncourageCom = post<(record: Plain) => Plain>('userTask/drawEncourageCom')
/**
 * Passes guest although its path lies under user/; the path alone does not tell which calls do so.
 */
export const wechatPresent = post<(record: Plain) => Plain>('user/cart/wechatPresent', guest)
export const getCDKey = post<(record: Plain) => Plain>('store/product/cdkey/exchange')
export const getShareCallback = post<() => Plain>('user/cart/shareCreate')
