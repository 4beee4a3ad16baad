import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { notMine, refuse } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { cents } from '../core/money.ts'
import { slice, type World } from '../core/world.ts'

/** What the mall sells: for points or for pieces into the warehouse, or for money by post. */
export interface Goods {
  product_id: number
  /** A presale asks for a deposit. */
  product_type: (typeof PRODUCT_TYPE)['goods' | 'presale']
  name: string
  pictures: string[]
  video?: string
  mer_id: number
  /** The shelf it lies on. */
  shelf: number
  /** In cents. */
  price: number
  points: number
  /** Above 0: pieces buy it, and nothing else does. */
  pieces: number
  /** Points buy it, and may pay part of it. */
  takesPoints: boolean
  /** What there is to choose, such as a size. */
  options: { name: string; values: string[] }[]
  /** By the chosen values, joined by commas. */
  variants: Record<string, Variant>
  sold: number
  /** The most that one purchase may take; 0 for any number. */
  most: number
  /** Provinces that it isn't sent to. */
  notTo: string[]
  /** A box that is opened in the app: nothing is sent. */
  isBox?: true
  deposit?: number
}
export interface Variant {
  unique: string
  stock: number
  price: number
  image: string
}

type Row = [name: string, shelf: number, price: number, more?: Partial<Goods> & { stock?: number; sizes?: string[] }]
const [, NIGHT = 0, HALL = 0, FRAME = 0] = SHOP_IDS
const COLOURS = ['曜石黑', '海盐蓝', '焦糖棕']
const SIZES = ['M', 'L', 'XL']

// biome-ignore format: a table
const ROWS: Row[] = [
  ['磁吸卡砖 35PT 加厚防刮 签字卡专用保护套（带防尘圈）', 10101, 18, { sizes: ['35PT', '55PT', '100PT', '130PT'] }],
  ['星河系列 2026 篮球新秀盒 Hobby 原封整盒', 20101, 1280, { mer_id: NIGHT, stock: 6, most: 2, notTo: ['西藏自治区', '新疆维吾尔自治区'] }],
  ['九宫格收藏册 真皮款', 10201, 168, { options: [{ name: '颜色', values: COLOURS }, { name: '规格', values: ['9 格 360 张', '4 格 160 张'] }] }],
  ['软卡套 100 只装', 10102, 9.9, { most: 20 }],
  ['雾城灯塔 队徽限量展示架', 10203, 89, { mer_id: HALL }],
  ['云岭 签字卡 12/25 哈罗韦尔', 30102, 268, { mer_id: HALL, stock: 1 }],
  ['卡片密封袋（加厚）', 10102, 12.5, { sizes: ['100 只', '200 只'] }],
  ['晨曦 切片卡 三联套装 凯斯特尔 / 阿什当 / 洛克米尔', 30201, 459, { mer_id: NIGHT, stock: 2 }],
  ['硬胶套 3×4 寸 25 只装', 10103, 15.8],
  ['铝合金收纳盒 可放 600 张 带密码锁', 10202, 219, { options: [{ name: '颜色', values: COLOURS.slice(0, 2) }] }],
  ['桌面旋转展示架 单层', 10203, 59, { pieces: 6 }],
  ['Lumivex 周年纪念徽章', 40202, 29, { pieces: 2, stock: 40 }],
  ['会员专属 手办 灯塔守护者 18cm', 40201, 399, { pieces: 24, stock: 3 }],
  ['晴空系列 零售盒 6 包装', 20102, 199, { mer_id: FRAME }],
  ['冠军之夜 足球典藏盒', 20201, 899, { mer_id: NIGHT, stock: 0 }],
  ['新秀赛季 足球盲包 10 包', 20202, 129, { mer_id: FRAME }],
  ['新秀签 洛克米尔 RC 签字 88/99', 30101, 158, { mer_id: HALL, stock: 1 }],
  ['新秀签 阿什当 直签 49/50', 30101, 328, { mer_id: HALL, stock: 1 }],
  ['徽章卡 雾城灯塔 限量 10 张', 30202, 699, { mer_id: NIGHT, stock: 1 }],
  ['短袖 T 恤 「拆到为止」 重磅纯棉', 40101, 99, { options: [{ name: '颜色', values: ['云白', '墨黑'] }, { name: '尺码', values: SIZES }] }],
  ['棒球帽 刺绣队徽', 40102, 79, { options: [{ name: '颜色', values: COLOURS }] }],
  ['珐琅徽章 五枚套装', 40202, 45],
  ['手办 三分雨 15cm', 40201, 259, { stock: 12 }],
  ['磁吸卡砖 UV 防护 10 只装', 10101, 158],
  ['软卡套 大号 适合厚卡', 10102, 13.9],
  ['收藏册 入门款 4 格', 10201, 39],
  ['收纳盒 亚克力 50 张', 10202, 35],
  ['展示架 一体式 五卡位', 10203, 49],
  ['星河系列 第二季 Hobby 原封（预售）', 20101, 1380, { product_type: PRODUCT_TYPE.presale, deposit: 20000, mer_id: NIGHT, takesPoints: false }],
]
const FIRST_ID = 8001
/** The partner's talk sells this one. */
export const BOX = 1822

function variants(row: Row, id: number, options: Goods['options']): Goods['variants'] {
  const [name, , price, { stock = 30 } = {}] = row
  const keys = options.reduce<string[]>(
    (all, { values }) => all.flatMap((key) => values.map((value) => (key ? `${key},${value}` : value))),
    [''],
  )
  const one = (key: string, index: number): Variant => ({
    unique: `${id}v${index + 1}`,
    // Of several, the second is sold out and the others cost a little more money each.
    stock: keys.length > 1 && index === 1 ? 0 : stock,
    price: cents(price) + index * (keys.length > 1 ? 200 : 0),
    image: key ? picture('box', `${name.slice(0, 12)} ${key.replace(/,/g, ' ')}`) : '',
  })
  return Object.fromEntries(keys.map((key, index) => [key, one(key, index)]))
}

function goods(row: Row, product_id: number): Goods {
  const [name, shelf, price, { stock: _, sizes, ...more } = {}] = row
  const options = more.options ?? (sizes ? [{ name: '规格', values: sizes }] : [])
  const kind = String(shelf).startsWith('3') ? 'card' : 'box'
  return {
    product_id,
    product_type: 0,
    name,
    pictures: ['', ' 细节', ' 背面'].map((side) => picture(kind, name + side)),
    mer_id: OFFICIAL_SHOP,
    shelf,
    price: cents(price),
    points: cents(price),
    pieces: 0,
    takesPoints: true,
    options,
    variants: variants(row, product_id, options),
    sold: (product_id * 37) % 900,
    most: 0,
    notTo: [],
    ...more,
  }
}

const all = slice('mall', (): Record<number, Goods> => {
  const known = ROWS.map((row, index) => goods(row, FIRST_ID + index))
  const box = goods(['星河盲盒 单抽', 20102, 39.9, { isBox: true, stock: 999 }], BOX)
  return Object.fromEntries([...known, box].map((one) => [one.product_id, one]))
})

export const mallGoods = (world: World): Goods[] => Object.values(all(world)).filter(({ isBox }) => !isBox)
export const findGoods = (world: World, id: unknown): Goods | undefined => all(world)[Number(id)]

export function goodsOf(world: World, id: unknown): Goods {
  const found = findGoods(world, id)
  if (!found) throw notMine('商品已下架')
  return found
}

export const stockOf = ({ variants }: Goods) => Object.values(variants).reduce((sum, { stock }) => sum + stock, 0)
/** The chosen one, never another in its place; goods without a choice have only one. */
export function variantOf({ variants, options }: Goods, unique: unknown): [key: string, variant: Variant] {
  const all = Object.entries(variants)
  const chosen = options.length ? all.find(([, one]) => one.unique === String(unique)) : all[0]
  if (!chosen) throw refuse(400, unique ? '该规格已下架，请重新选择' : '请选择商品规格')
  return chosen
}
