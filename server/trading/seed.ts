/*
 * Fills the market with listings and wants at the start and gives a face to whoever stands behind
 * a uid. Rows become listings dated back from the world's clock; seededWants then derives wants
 * from each listing's id and dates. Invented people have negative uids and no record among the
 * users, so personOf makes them up from that number, the same each time.
 */
import { LISTING_STATUS } from '../../src/api/codes.ts'
import { NICKNAMES } from '../breaks/shopwindow.ts'
import { picture } from '../core/lists.ts'
import { PHONES, userOfPhone, users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { goods } from '../warehouse/seed.ts'
import type { Listing, Want } from './listings.ts'

/** What stands in the market when it opens. */
const { buyer, thirdBuyer, fourthBuyer } = PHONES
const HOUR = 3_600_000
const { review: REVIEW, refused: REFUSED, published: PUBLISHED, down: DOWN } = LISTING_STATUS

/**
 * Without a description a row gets an empty one, and without a state it is published. Rows stand
 * from the oldest to the newest, and ids are given out in that order, which is why found can
 * simply reverse them to show the latest first.
 */
type Row = [who: string, type: string, title: string, hoursAgo: number, desc?: string, state?: Listing['state']]
// biome-ignore format: a table
const ROWS: Row[] = [
  [thirdBuyer, '周边', '磁吸卡砖 35PT 十只，用过一次', 700, '换任意一张海港巨浪的新秀卡。'],
  [fourthBuyer, '手办', '灯塔守护者 手办 18cm，盒损', 640],
  [thirdBuyer, '球星卡', '雾城灯塔 基础卡全套 30 张', 560, '想换同系列的星湾领航员，差几张可以商量。'],
  [fourthBuyer, '原封盒', '晴空系列 零售盒 未拆', 500, '只换原封，不拆不退。'],
  [buyer, '球星卡', '金穗收割者 科菲 银折射卡', 480, '换云岭苍鹭任意签字卡，可补差价。', DOWN],
  [thirdBuyer, '切片卡', '晨曦 切片卡 三联套装', 430],
  [fourthBuyer, '签字卡', '北境雪鸮 伊莱 新秀签字卡 88/99', 400, '优先换同队签字，其他球队也可以聊。'],
  [thirdBuyer, '球星卡', '赤岩羚羊 西奥 红折射卡 1/5', 350, '非诚勿扰。期望价 600 元左右，或者换一张同编号的云岭苍鹭。'],
  [fourthBuyer, '周边', '收藏册 九宫格 真皮款 闲置', 320],
  [thirdBuyer, '签字卡', '铁桥工匠 欧文 直签卡 评级 9.5', 290, '附评级证书。'],
  [thirdBuyer, '周边', '雾城灯塔 旧版队徽 刺绣贴', 275, '已经换出，谢谢大家。', DOWN],
  [fourthBuyer, '球星卡', '沙洲毒蝎 卢卡 金折射卡', 260],
  [buyer, '手办', '三分雨 手办 15cm', 240, '图片不清晰，重新拍了再发。', REFUSED],
  [thirdBuyer, '原封盒', '星河系列 2026 Hobby 原封整盒', 220, '换两盒晴空加一张签字卡。'],
  [fourthBuyer, '切片卡', '雷原风骑士 达蒙 双色切片卡 25/49', 190],
  [thirdBuyer, '球星卡', '白塔狮鹫 米洛 新秀卡', 168, '只求一张同队的雨果。'],
  [fourthBuyer, '签字卡', '2026-27 赛季 云岭苍鹭 马库斯 新秀签字切片卡 金折射 限量 12/25 附原厂保护壳', 150, '换等值的卡，运费我出。先看图再联系，收到请当面拆开并录像，谢谢理解。'],
  [thirdBuyer, '手办', '暗湖巨鲟 吉祥物 摆件', 120],
  [fourthBuyer, '球星卡', '熔谷火凤 安德烈 银折射卡', 96, '换熔谷火凤其他球员。'],
  [buyer, '签字卡', '海港巨浪 杰登 签字卡 7/10', 90, '换雾城灯塔的签字卡，或者 300 元左右的等值卡。'],
  [thirdBuyer, '周边', '队徽珐琅徽章 五枚套装', 70],
  [fourthBuyer, '球星卡', '松林樵夫 托比 绿折射卡 33/75', 60, '可以两张换一张。'],
  [thirdBuyer, '签字卡', '极光驯鹿 菲利克斯 签字卡', 44, '想换极光驯鹿的切片卡。'],
  [fourthBuyer, '切片卡', '星湾领航员 索伦 切片卡 49/99', 30],
  [thirdBuyer, '球星卡', '翡翠湾虎鲸 布鲁诺 新秀卡', 20, '第一次出卡，请多关照。'],
  [buyer, '球星卡', '月峡幻影 雨果 基础卡 两张', 10, '换任意两张基础卡。', REVIEW],
  [fourthBuyer, '签字卡', '琥珀胡蜂 尼科 直签卡 3/10', 6, '换同级别签字，或者直接聊价格。'],
  [thirdBuyer, '原封盒', '新秀赛季 盲包 三包', 2, '一包换一张新秀卡也可以。'],
]

export const seededListings = (world: World): Omit<Listing, 'id'>[] =>
  ROWS.map(([phone, type, title, hoursAgo, desc = '', state = PUBLISHED], at) => {
    // Spreads the rows over several merchants: row 1 gets mer_id 102, row 2 gets 103 and row 3
    // gets 101, while rows 0, 4, 8 and so on leave the merchant to goods.
    const { image, mer_show_name } = goods(world, 0, title, '0.00', at % 4 ? { mer_id: 101 + (at % 3) } : {})
    const created = world.now() - hoursAgo * HOUR
    return {
      uid: userOfPhone(world, phone)?.uid ?? 0,
      holding: 0,
      product_id: 0,
      image,
      source: mer_show_name,
      title,
      desc,
      type,
      state,
      created,
      published: state === REVIEW ? 0 : created + HOUR / 2,
    }
  })

/** People who have been here before this world began: nobody can log in as one of them. */
const stranger = (at: number) => {
  // The same number gives the same person in every answer: 15 has the user_random_id 70118785.
  // Names repeat once the list of nicknames is used up.
  const nickname = NICKNAMES[at % NICKNAMES.length]!
  return {
    nickname,
    avatar: picture('avatar', nickname),
    user_random_id: String(70_000_000 + at * 7919),
    wechat_id: `kayou_${1000 + at * 37}`,
  }
}
/**
 * A uid without a user is turned positive for stranger, so -15 becomes 15.
 */
export const personOf = (world: World, uid: number) => users(world)[uid] ?? stranger(-uid)

/** What the first buyer wants, and whether its publisher has agreed. */
const WANTED: Record<string, boolean> = {
  '晨曦 切片卡 三联套装': false,
  '白塔狮鹫 米洛 新秀卡': true,
  '雾城灯塔 旧版队徽 刺绣贴': true,
}

/** The longer it stands there, the more want it. */
export function seededWants(world: World, listing: Listing): Omit<Want, 'id' | 'listing'>[] {
  const { id, holding, state, published, title } = listing
  // A listing with a holding came from publishProduct and starts without wants. Review and refused
  // ones get none either, but those that are down keep theirs.
  if (holding || state === REVIEW || state === REFUSED) return []
  // The id sets the number, from 0 to 12: id 5 gives 35 % 13 = 9 people, with the uids -5 to -13.
  // Listings with ids close together share some of them.
  const people = Array.from({ length: (id * 7) % 13 }, (_, at) => -(id + at))
  if (title in WANTED) people.push(userOfPhone(world, buyer)?.uid ?? 0)
  return people.map((uid, at) => {
    // Spreads the wants evenly between publication and now. With the buyer there are at most 13,
    // so the last stands at 13/14 of the span and none falls in the future.
    const time = published + ((world.now() - published) * (at + 1)) / 14
    // Invented people have negative uids and are never agreed with. A positive uid is the buyer,
    // who is added just for titles in WANTED, so the lookup has a value.
    return { uid, time, isAgreed: uid > 0 && WANTED[title]! }
  })
}
