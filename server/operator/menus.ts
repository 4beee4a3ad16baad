/*
 * Builds the menu of the user's tab and the submenus that open from it, and decides who sees what.
 * Short rows are turned into entries by `entry` and kept in the world, so that a change to an
 * entry lasts. `menus` filters the stored entries by whether the user runs a shop and adds the red
 * dot for answered talks. An entry with a group number leads to a submenu, which `getSubMenuList`
 * gives to merchants only.
 */
import { getSubMenuList, type MenuEntry, menus } from '../../src/api/app.ts'
import { clickInvite } from '../../src/api/service.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { merchantsRunBy } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { hasAnswer } from '../service/chat.ts'

/**
 * The last element is the number of the submenu that the entry opens; without it `entry` sets 0.
 */
type Row = [key: string, name: string, icon: string, url: string, group?: number]
/**
 * The url is given without '/pages/' and the icon without folder or ending; both are added here.
 * Only the invitation starts with a red dot.
 */
const entry = ([key, name, icon, url, group_data_id = 0]: Row): MenuEntry => ({
  key,
  name,
  url: `/pages/${url}`,
  pic: `/img/icon/${icon}.svg`,
  red: key === 'invite' ? 1 : 0,
  group_data_id,
})
/**
 * Used twice: as the url of a row, and to find that entry again when its dot is set. Sharing the
 * constant keeps the two in step.
 */
const TALKS = 'chat/customer_list/index?type=0'
/** See console/webConsole.ts. */
const WEB_CONSOLE = encodeURIComponent('/outside/console')
/**
 * Ties the row in the main menu to its list in `submenus`; the row for sales data there leads on
 * to the next number in the same way.
 */
const MERCHANT = 51
const MERCHANT_DATA = 52

/** The menu of the "我的" tab: its pages have no other way in. */
export const menu = slice('menu', () =>
  (
    [
      ['coupon', '优惠券', 'coupon', 'users/user_coupon/index'],
      ['general', '领券中心', 'lucky', 'coupon_center/coupon_center'],
      ['general', '积分商城', 'trade', 'goods_cate/goods_cate'],
      ['general', '店铺街', 'shop', 'store/shopStreet/index'],
      ['jifen', '我的积分', 'points', 'users/point_total/index'],
      ['general', '我的收益', 'balance', 'users/digTreasure/taskGoldYield'],
      ['my_card', '我的中卡', 'card', 'tear_down_card/my_card/index'],
      ['general', '官方仓库', 'warehouse', 'users/warehouse/warehouse?pageType=1'],
      ['fu_box', '吃鸡福盒', 'box', 'users/user_lucky_box/mine_lucky_box'],
      ['general', '赠送记录', 'truck', 'users/user_gift_record/index'],
      ['invite', '邀请有奖', 'invite', 'share/index'],
      ['general', '退款/售后', 'orders', 'users/user_return_list/index'],
      ['general', '收藏/关注', 'favourite', 'users/user_collcetion/index'],
      ['general', '收藏商品', 'shop', 'users/user_goods_collection/index'],
      ['general', '我喜欢的', 'like', 'users/my_like/index'],
      ['general', '地址管理', 'address', 'users/user_address_list/index'],
      ['user_message', '消息中心', 'message', 'users/message_center/msg_center'],
      ['general', '客服消息', 'message', TALKS],
      ['online_service', '联系客服', 'contact', 'chat/customer_list/chat'],
      ['general', '投诉建议', 'feedback', 'users/feedback/index'],
      ['share', '分享APP', 'team', 'share/index'],
      ['live', '开播列表', 'live', 'users/live_open_card/open_live_list'],
      ['mer_center', '卡商中心', 'trophy', 'users/business_center/business_center', MERCHANT],
      ['intention', '商家入驻', 'shop', 'store/settled/index'],
      ['general', '设置', 'settings', 'users/user_setting/index'],
    ] satisfies Row[]
  ).map((row) => entry(row as Row)),
)

/**
 * The console's address is a parameter within another url, so it is encoded. What is appended to
 * it must be encoded too: `%23` is '#', which unencoded would start the fragment of the outer url.
 */
const submenus = slice(
  'submenus',
  (): Record<number, MenuEntry[]> => ({
    [MERCHANT]: (
      [
        ['live', '开播列表', 'live', 'users/live_open_card/open_live_list'],
        ['orders', '订单管理', 'orders', 'admin/order/index'],
        ['service', '客服会话', 'message', 'chat/customer_list/index?type=1'],
        ['web', '商家后台', 'settings', `web_admin/web_admin?url=${WEB_CONSOLE}`],
        ['recommendSet', '推荐设置', 'favourite', `web_admin/web_admin?url=${WEB_CONSOLE}%23recommend`],
        ['data', '销售数据', 'book', 'users/business_center/business_center', MERCHANT_DATA],
      ] satisfies Row[]
    ).map((row) => entry(row as Row)),
    [MERCHANT_DATA]: (
      [
        ['cards', '搓卡数据', 'card', 'cardList/index'],
        ['boxes', '福盒数据', 'box', 'cardList/fu_box_card_list'],
        ['statistics', '订单统计', 'orders', 'admin/statistics/index'],
      ] satisfies Row[]
    ).map((row) => entry(row as Row)),
  }),
)

/** The console is there for those who run a shop. */
const FOR_MERCHANTS = ['live', 'mer_center']
/**
 * A guest counts as running no shop, and the merchants are not asked at all.
 */
const runsShop = (world: World, user?: User) => !!user && merchantsRunBy(world, user).length > 0

// The dot for the talks is set on a copy. Set on the stored entry it would stay after `hasAnswer`
// turned false, and it would show for other users of the same world.
answer(menus, { guest: true }, ({ world, user }) => {
  const isMerchant = runsShop(world, user)
  const isAnswered = user && hasAnswer(world, user)
  const shown = menu(world).filter(({ key }) => isMerchant || !FOR_MERCHANTS.includes(key))
  return { menu: shown.map((one) => (one.url?.endsWith(TALKS) && isAnswered ? { ...one, red: 1 } : one)), banner: [] }
})
// Here the stored entry itself is changed, so the dot stays off in later answers. The loop's
// `entry` hides the function of that name.
answer(clickInvite, ({ world }) => {
  for (const entry of menu(world)) if (entry.key === 'invite') entry.red = 0
})
// Hiding the entry in the menu doesn't stop a direct call, so the right is checked again. A number
// without a submenu gives an empty menu.
answer(getSubMenuList, ({ world, user }, group) => {
  if (!runsShop(world, user)) throw refuse(400, '您没有商家的管理权限')
  return { menu: submenus(world)[Number(group)] ?? [] }
})
