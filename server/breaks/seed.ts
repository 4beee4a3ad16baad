/*
 * Builds the breaks and the past sales that a world starts with, from the plans of shopwindow.ts.
 * For each plan seedBreaks draws teams, deals keys to them, assembles the break, and lets sellSome
 * mark part of the keys as sold and append the sales to one shared list. Chance and time come from
 * the Source alone, and the draws follow one another in a fixed order, so an added or moved call
 * to random changes all that is drawn after it. teamName and photosOf also serve views.ts.
 */
import { picture } from '../core/lists.ts'
import { SHOP_IDS } from '../core/merchants.ts'
import { cents } from '../core/money.ts'
import { teams as league, players } from '../core/names.ts'
import { LIVE_FILM } from '../files/film.ts'
import { type Break, CARD_KEY, type CardKey, LUCKY_BOX, type Sale, STATUS, type Team } from './records.ts'
import { ACTIVITIES, CARD_KEYS, KINDS, LUCKY_BOXES, NICKNAMES, ORIGINAL_BOXES, type Plan, times } from './shopwindow.ts'

/** What the seed needs of a world: its own chance and its clock. */
export interface Source {
  /**
   * Expected from 0 up to but not including 1, like Math.random; a 1 would make pick read past the
   * end of its list.
   */
  random: () => number
  now: () => number
}

/**
 * The list must have entries: for an empty one the result is undefined, despite the type.
 */
export const pick = <T>(random: () => number, list: readonly T[]): T => list[Math.floor(random() * list.length)]!

export function shuffled<T>(random: () => number, list: readonly T[]): T[] {
  const result = [...list]
  // A Fisher-Yates shuffle from the end: place last swaps with a random place from 0 to last,
  // itself included, which makes all orders equally likely. It works on a copy, so shared lists
  // such as league keep their order.
  for (let last = result.length - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1))
    ;[result[last], result[other]] = [result[other]!, result[last]!]
  }
  return result
}

const AREAS = ['东部赛区', '西部赛区', '海湾赛区']
/**
 * Factors on the share price where teams differ. 1 stands here twice, so it comes up in two of
 * seven draws.
 */
const TEAM_SHARE = [0.6, 0.8, 1, 1, 1.3, 1.8, 2.6]
const FIRST_PRODUCT = 1001
const FIRST_KEY = 200_001

export function seedBreaks(source: Source): { breaks: Break[]; sales: Sale[] } {
  const sales: Sale[] = []
  // Runs on over all breaks, so no two seeded keys share a secret_id.
  let nextKey = FIRST_KEY
  const build = (plan: Plan, index: number, isOriginalBox: boolean, kind: Break['product_type']): Break => {
    const { random, now } = source
    const product_id = FIRST_PRODUCT + index
    const price = cents(plan.price)
    const teams = seedTeams(random, plan, price)
    const keys = seedKeys(random, teams, plan.total).map((key) => ({ ...key, secret_id: nextKey++ }))
    // A status in the plan wins; without one, shares left mean on sale, and none left means
    // awaiting opening.
    const status = plan.status ?? (plan.left > 0 ? STATUS.onSale : STATUS.awaitingOpening)
    const isOpened = status === STATUS.awaitingReport || status === STATUS.published
    // Two hours ago for index 0 and a quarter of an hour more for each further index: index 8
    // opened 4 hours ago.
    const opened = now() - Math.round((2 + index / 4) * times.HOUR)
    const started = now() - Math.round((0.5 + random() * 70) * times.HOUR)
    const product: Break = {
      product_id,
      product_type: kind,
      mer_id: plan.mer_id ?? SHOP_IDS[(index * 5 + (kind === LUCKY_BOX ? 3 : 0)) % SHOP_IDS.length]!,
      name: plan.title,
      about: `${plan.title}，共 ${plan.total} 份，${plan.tag}。全程直播拆卡，编号卡、签字卡均按卡密归属。`,
      series: plan.title.split(' ').slice(0, 3).join(' '),
      packing: `原封商品，共 ${plan.total} 份卡密`,
      image: picture('box', plan.title),
      pictures: [
        picture('box', plan.title),
        ...keys
          .filter(({ isHit }) => isHit)
          .slice(0, 3)
          .map(cardPicture(teams)),
      ],
      goodCards: keys
        .filter(({ isHit }) => isHit)
        .slice(0, 4 + (index % 5))
        .map(cardPicture(teams)),
      way: plan.way,
      tag: kind === LUCKY_BOX ? '队伍随机' : plan.tag,
      isOriginalBox,
      status,
      price,
      firstPrice: plan.firstPrice,
      limit: plan.limit,
      reductions: (plan.reductions ?? []).map(([total, off]) => ({ total: cents(total), price: cents(off) })),
      activities: index % 3 === 0 ? ACTIVITIES : [],
      asks: plan.asks,
      isPaused: plan.isPaused,
      isLive: plan.isLive,
      recording: isOpened ? { url: LIVE_FILM, time: opened } : undefined,
      inviteGoal: plan.inviteGoal,
      boughtWith: plan.boughtWith,
      theme: plan.theme ?? 0,
      started,
      ends:
        status === STATUS.onSale
          ? now() + (plan.endsIn ?? Math.round((6 + random() * 100) * times.HOUR))
          : (isOpened ? opened : now()) - times.HOUR,
      teams,
      keys,
    }
    // Must come after the product is built: it reads keys and started, and writes into the same
    // key objects. The plan with 160 shares and 88 left has 72 sold here.
    sellSome(source, product, plan.total - plan.left, sales)
    return product
  }
  // The joined order gives the index, and with it product_id: the 14 original boxes take 1001 to
  // 1014, so the first of CARD_KEYS gets 1015.
  const breaks = [
    ...ORIGINAL_BOXES.map((plan) => ({ plan, isOriginalBox: true, kind: CARD_KEY as Break['product_type'] })),
    ...CARD_KEYS.map((plan) => ({ plan, isOriginalBox: false, kind: CARD_KEY as Break['product_type'] })),
    ...LUCKY_BOXES.map((plan) => ({ plan, isOriginalBox: false, kind: LUCKY_BOX as Break['product_type'] })),
  ].map(({ plan, isOriginalBox, kind }, index) => build(plan, index, isOriginalBox, kind))
  return { breaks, sales }
}

/**
 * With byTeam a price is rounded to whole yuan less 10 cents, and is at least 500 cents: 3990 ×
 * 1.3 = 5187 rounds to 5200 and gives 5190.
 */
function seedTeams(random: () => number, plan: Plan, price: number): Team[] {
  // One team per ten shares, kept from 4 to 12: 160 shares give 12, and 42 give 4.
  const size = Math.max(4, Math.min(12, Math.round(plan.total / 10)))
  return shuffled(random, league)
    .slice(0, size)
    .map((team) => ({
      team_id: team.id,
      name: team.name,
      area: AREAS[team.id % AREAS.length]!,
      price: plan.byTeam ? Math.max(500, Math.round((price * pick(random, TEAM_SHARE)) / 100) * 100 - 10) : price,
    }))
}

/** Each card type as often as it weighs. */
const POOL = KINDS.flatMap((kind) => Array<typeof kind>(kind[3]).fill(kind))

const TEAM_CARD = '全队卡'
/**
 * Players by team id. seedKeys reads a player even for a team card, so a team without players
 * would make it throw.
 */
const rosters = Object.fromEntries(league.map(({ id }) => [id, players.filter(({ team }) => team.id === id)]))

/** A checklist without doubles: each team has one card that stands for all of its cards, and cards of its players. */
function seedKeys(random: () => number, teams: Team[], total: number): Omit<CardKey, 'secret_id'>[] {
  const seen = new Set<string>()
  const keys: Omit<CardKey, 'secret_id'>[] = []
  for (let tries = 0; keys.length < total; tries++) {
    // The number of finished keys picks the team, not the number of tries, so a rejected double is
    // drawn again for the same team and the keys are dealt in turn.
    const { team_id } = teams[keys.length % teams.length]!
    const player = pick(random, rosters[team_id]!)
    const isTeamCard = keys.length < teams.length
    // Past 20 tries per key just the first type is used, and from 40 per key doubles are let in,
    // so the loop ends. For 40 keys that is after 800 and from 1600 tries.
    const [name, code, run] = tries > total * 20 ? KINDS[0]! : pick(random, POOL)
    const number = run ? `${1 + Math.floor(random() * run)}/${run}` : ''
    const mark = `${team_id} ${player.en} ${name} ${number}`
    if (seen.has(mark) && tries < total * 40) continue
    seen.add(mark)
    keys.push({
      team_id,
      player: isTeamCard ? '全体球员' : player.name,
      english: isTeamCard ? 'Full Roster' : player.en,
      kind: isTeamCard ? TEAM_CARD : name,
      code: isTeamCard ? `TEAM-${team_id}` : `${code}-${player.en.replace(/[^A-Z]/g, '')}${(tries % 90) + 10}`,
      run: isTeamCard ? '' : number,
      isTeamCard,
      isHit: !isTeamCard && run > 0 && run <= 75,
      sale: 0,
      box: 0,
    })
  }
  // Without this shuffle the team cards would stand in front, and sellSome, which takes keys from
  // the front, would sell them first.
  return shuffled(random, keys)
}

export const teamName = (teams: Team[], id: number) => teams.find(({ team_id }) => team_id === id)?.name ?? ''

export const cardPicture = (teams: Team[]) => (key: Pick<CardKey, 'team_id' | 'player' | 'kind'>) =>
  picture('card', `${key.player} ${teamName(teams, key.team_id)} ${key.kind}`)

/** Of the won card, as its editor left them; results that no editor entered have a drawn one. */
export const enteredPhotos = (teams: Team[], key: CardKey) => key.photos ?? [cardPicture(teams)(key)]

const NO_PHOTO = [picture('blank', '暂无实拍图')]
/** As everybody sees them. */
export function photosOf(teams: Team[], key: CardKey): string[] {
  const photos = enteredPhotos(teams, key)
  return photos.length ? photos : NO_PHOTO
}

export const buyer = (random: () => number) => {
  const nickname = pick(random, NICKNAMES)
  return { nickname, avatar: picture('avatar', nickname) }
}

/** Shares that others bought before the world began. */
function sellSome({ random, now }: Source, product: Break, count: number, sales: Sale[]): void {
  const boxes = shuffled(
    random,
    product.keys.map((_, index) => index + 1),
  )
  // slice copies the list but not the keys: splice below empties this copy, while the marks land
  // on the keys of the product.
  const sold = product.keys.slice(0, count)
  while (sold.length) {
    // From 1 to 6 shares, and the cube favours few: a draw of 0.5 gives 1 share, 0.9 gives 5.
    const num = Math.min(sold.length, 1 + Math.floor(random() ** 3 * 6))
    // Counts down from -1 over the sales of all breaks, so it is unique and differs from 0, the
    // mark of an unsold key.
    const id = -1 - sales.length // those of this world's buyers are their orders' numbers
    for (const key of sold.splice(0, num)) Object.assign(key, { sale: id, box: boxes.pop() })
    // The square moves the times towards now; none falls before the break started.
    const time = now() - Math.round(random() ** 2 * (now() - product.started))
    sales.push({ id, product_id: product.product_id, uid: 0, ...buyer(random), isAnonymous: random() < 0.1, num, time })
  }
}
