import { get, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { ProductCard } from './home.ts'
import type { CardKey } from './openCard.ts'

type Plain = Record<string, unknown>
const guest = { noAuth: true }

/** How a list of products is sorted; empty texts leave the server's order. */
export interface SortQuery extends Paging {
  queryType: string
  sortType: '' | 'asc' | 'desc'
}

// Product lists

/** `no_kun` 1 leaves the chicken boxes out. */
export const getCarList = get<(sort?: SortQuery & { no_kun?: 1 }) => ProductCard[]>(
  'store/product/starCard/smallTeamList',
  guest,
)
export const getFanList = get<(sort: SortQuery) => ProductCard[]>('store/product/starCard/aRewardList', guest)
export const getFuheList = get<(sort: SortQuery) => ProductCard[]>('store/product/fuBoxLst', guest)
export const getOpenCardList = get<(sort: SortQuery) => ProductCard[]>('store/product/openCardLst', guest)
export const getPokemonList = get<(sort: SortQuery) => ProductCard[]>('store/product/pokemonList', guest)
export const getOriginBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/originalBoxList', guest)
export const getBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/chickenFleetList', guest)
export const merchantList = get<(paging: Paging) => { list: Plain[] }>('store/merchant/list', guest)

// Team breaks

export interface TeamBreak extends ProductCard {
  select_number_time?: number
  is_official_mer?: Switch
}
export interface WonPrize {
  product_image: string
  product_name: string
  award_product_level: string
}
export const CarDetail = get<(id: Id) => TeamBreak>('store/product/starCard/smallTeamDetail/:id', guest)
export const SchHistory = get<(id: Id) => { fleet_schedule_id: Id }[]>(
  'store/product/starCard/smallTeamHistorySchedule/:id',
  guest,
)
export const CarLog = get<(period: Id) => Plain[]>('store/product/starCard/smallTeamDrawLog/:id', guest)
type Slots = { select_number: number[]; schedule_id: Id; product_id: Id }
export const SelectPit = post<(slots: Slots) => void>('store/product/starCard/userSelectPit', guest)
export const openFleetAward = post<(period: Id) => WonPrize[]>('user/openFleetAward/:id', guest)
export const jifenPay = post<(purchase: { num: number; product_id: Id; schedule_id: Id }) => void>(
  'store/product/buy',
  guest,
)

// Prize draws

export const FangoodsDetail = get<(id: Id) => { awardProductList: Plain }>(
  'store/product/starCard/aRewardDetail/:id',
  guest,
)
export const FanDetail = get<(id: Id) => Plain>('store/product/starCard/getRewardManghe/:id', guest)
export const FanLog = get<(id: Id) => Plain[]>('store/product/starCard/getOpenMangheLog/:id', guest)
export const FanTry = post<(id: Id) => Plain>('store/product/starCard/openARewardTry/:id', guest)
export const FanOpen = post<(id: Id) => { level: string }>('store/product/starCard/openAReward/:id', guest)
export const NewOpenFleetAward = post<(id: Id) => { product_list: WonPrize[]; open_point_total: number }>(
  'user/openARewardAward/:id',
  guest,
)
export const getprogress = post<(id: Id) => { image: string }>('user/openARewardProgress/:id', guest)
export const getCardBookStatusInfo = get<(id: Id) => { is_card_book: Switch; is_compass_card_book: Switch }>(
  'store/product/starCard/getCardBookStatusInfo/:id',
)

// Chicken lucky boxes

export interface ChickenBox extends TeamBreak {
  schedule_list: Plain[]
  prize_product: Plain
  fleet_group_info: Plain
}
export const kunMachineDetail = get<(id: Id) => ChickenBox>('store/product/chickenFleetDetail/:id', guest)
export const kunOrderDetail = get<(id: Id) => Plain>('store/product/chickenFleetOrderInfo/:id', guest)
/** With `opt_type` 1 the id is the box group's, else the product's. */
export const kunhistory = get<(id: Id, tab: { opt_type: Id }) => { group_schedule_id: Id }[]>(
  'store/product/chickenFleetHistorySchedule/:id',
  guest,
)
export const kunhistorydetail = get<(id: Id, tab: { opt_type: Id }) => Plain[]>(
  'store/product/chickenFleetDrawLog/:id',
  guest,
)
export const chooseKun = post<(slots: Slots) => void>('store/product/userSelectChickenPit', guest)
export const openkun = post<(round: Id) => WonPrize[]>('store/product/openChickenFleetAward/:id', guest)
export const getkunAward = get<(group: Id) => Plain>('store/product/chickenAward/:id', guest)
export const showMyCarmi = get<(group: Id) => CardKey[]>('store/product/myCarMi/:id', guest)
export const getKunBuy = get<(id: Id) => Plain[]>('store/product/getGroupBuyHistory/:id', guest)
export const getChickenFleetGroupApi = get<(box: { product_id: Id }) => Plain[]>(
  'store/product/getChickenFleetGroup',
  guest,
)
/** `opt_type`: 1 card-key break, 3 lucky box, 2 chicken box. The gift's id comes in `message`. */
export const sendSecretGift = post<(id: Id, gift: { num: number; opt_type: 1 | 2 | 3; secret_id: Id[] }) => void>(
  'store/product/send_secret_gift/:id',
)

// Card books

export const getCardBookCategory = get<(product: Id) => Plain[]>('store/storeCardBook/getStoreCardBookList/:id')
export const getStoreCardBookDetail = get<
  (book: Id) => {
    collectProductList: Plain[]
    collect_compass: Plain
    hava_collect_compass: Switch
    is_achieve: Switch
    gift_product_id: Id
    show_title: string
  }
>('store/storeCardBook/getStoreCardBookDetail/:id')
export const drawCardBookAchieve = post<(book: Id) => { image: string; store_name: string }>(
  'store/storeCardBook/drawCardBookAchieve/:id',
)
export const repeatExchangePoints = post<(book: Id) => void>('store/storeCardBook/repeatExchangePoints/:id')
/** The gift's id comes in `message`. */
export const giftStoreProduct = post<(gift: { productId: number; awardProductIdList: Id[] }) => void>(
  'store/storeCardBook/giftStoreProduct',
)

// A broadcaster's breaks and their results

type ConsoleQuery = Paging & { product_id?: Id; fleet_group_id?: Id; sortType?: string }
export const liveBeginApi = get<(query: ConsoleQuery) => { list: Plain[] }>('store/product/canShow', guest)
export const liveEndApi = get<(query: ConsoleQuery & { entry_status?: Id }) => { list: Plain[] }>(
  'store/product/endShow',
  guest,
)
export const getMerProductApi = get<() => Plain[]>('store/product/merProduct', guest)
export const getQlyToken = get<() => { token: string }>('upload/image/token', guest)
type Recording = { product_id: Id; record_url: string }
export const uploadOpenCardVideo = post<(recording: Recording) => void>('store/product/uploadOpenCardVideo', guest)
export const uploadFuBoxVideo = post<(recording: Recording) => void>('store/product/uploadFuBoxVideo', guest)
/** The kind comes first here. */
export const uploadOpenCardVideoApi = (kind: Id, recording: Recording) =>
  (Number(kind) === 1 ? uploadFuBoxVideo : uploadOpenCardVideo)(recording)
export const uploadScheduleVideoApi = post<(recording: { group_schedule_id: Id; record_url: string }) => void>(
  'store/product/uploadScheduleVideo',
  guest,
)

type ChecklistQuery = Paging & { product_id: Id; keyword?: string } & Record<string, unknown>
/** A break's checklist. */
export const getOpenCardKaMiApi = twins(
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getOpenCardKaMi', guest),
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getFuBoxKaMi', guest),
)
export const getOpenCardKaMiInfo = post<(product: { product_id: Id }) => Plain>('store/product/getOpenCardKaMiInfo')
export const getFuBoxKaMiInfo = post<(product: { product_id: Id }) => Plain>('store/product/getFuBoxKaMiInfo')
export const getKaMiSelectApi = get<
  (query: Paging & { is_select: Id; type: 1 | 2 }) => { list: CardKey[]; select_num: number }
>('store/product/getKaMiSelect', guest)
export const updateUserSecretApi = post<(choice: Plain) => { is_select: Switch; is_me: Switch; select_num: number }>(
  'store/product/updateUserSecret',
  guest,
)
export const getMySecretApi = post<(product: { product_id: Id; type: 1 | 2 }) => CardKey[]>(
  'store/product/getMySecret',
  guest,
)
export const updateMySecretApi = post<
  (key: { secret_id: Id; is_good_card: Switch; image: string; type: 1 | 2 }) => void
>('store/product/updateMySecret', guest)
export const getKamiApi = get<(group: { fleet_group_id: Id }) => CardKey[]>('store/product/ka_mi', guest)
export const drawKaMiApi = post<(group: { fleet_group_id: Id; product_id: Id }) => void>(
  'store/product/drawKaMi',
  guest,
)
export const getASanProductApi = get<(group: { group_id: Id }) => Plain[]>('store/product/getASanProduct', guest)
/** `opt_type`: 1 saves the entered keys, 2 reads the preview. */
export const openCardPreviewApi = post<
  (entry: { opt_type: 1 | 2; product_id: Id; award_product_info: unknown }) => { award_product_info: unknown }
>('store/product/openCardPreview', guest)
export const yuPreviewApi = get<(product: { product_id: Id }) => Plain>('store/product/yuPreview', guest)
type Results = { is_more_operate: 0 | 1; opt_type: Id; award_product_info: unknown; product_id: Id }
/** Publishes what was entered. */
export const inputOpenCardLotteryApi = twins(
  post<(results: Results) => void>('store/product/inputOpenCardLottery', guest),
  post<(results: Results) => void>('store/product/inputFuBoxLottery', guest),
)
/** `award_product_id` -2 stands for a chicken ticket. */
export const inputScheduleLotteryApi = post<
  (result: { award_product_level: string; group_schedule_id: Id; ka_mi: string; award_product_id: Id }) => void
>('store/product/inputScheduleLottery', guest)
export const chickenFleetVideoInfoApi = get<(id: Id, tab: { opt_type: Id }) => { award_info: Plain }>(
  'store/product/chickenFleetVideoInfo/:id',
  guest,
)
export const chickenGroupVideoInfoApi = get<(id: Id, tab: { opt_type: Id }) => Plain>(
  'store/product/chickenGroupVideoInfo/:id',
  guest,
)
