/** Teams and players of a league that exists nowhere: checklists, cards and pictures are made of them. */
export interface Team {
  /**
   * Place in the table plus 1, so a row put in the middle renumbers all the teams after it.
   */
  id: number
  name: string
  en: string
  /** Three letters, as on a scoreboard. */
  short: string
  colors: [main: string, accent: string]
}

/**
 * Worked out from the place in the list alone, without `world.random()`, so each world sees the
 * same people under the same ids.
 */
export interface Player {
  id: number
  /**
   * Given and family name with a middle dot between them. `hasWords` in lists.ts drops that dot,
   * so 卢卡索恩比 finds 卢卡·索恩比 too.
   */
  name: string
  en: string
  /**
   * The very object out of `teams`, not a copy: a change to it would show for the whole team.
   */
  team: Team
  /**
   * From 0 to 99. Numbers come round again after 100 players, but those of one team stand a
   * multiple of 30 places apart, so among 200 people no team has a number twice.
   */
  number: number
  position: string
}

// biome-ignore format: a table
const TEAMS: [name: string, en: string, short: string, main: string, accent: string][] = [
  ['海港巨浪', 'Harbor Breakers', 'HBR', '#0b4f8a', '#7fd6f2'],
  ['雾城灯塔', 'Mistport Beacons', 'MPB', '#27364d', '#ffc857'],
  ['北境雪鸮', 'Northreach Snowowls', 'NRS', '#3d5a80', '#e0fbfc'],
  ['赤岩羚羊', 'Redrock Pronghorns', 'RRP', '#9e2a2b', '#f6bd60'],
  ['金穗收割者', 'Goldfield Reapers', 'GFR', '#8a5a00', '#ffe08a'],
  ['云岭苍鹭', 'Cloudridge Herons', 'CRH', '#4a6fa5', '#dbe9ff'],
  ['铁桥工匠', 'Ironbridge Forgers', 'IBF', '#3a3a3c', '#ff8c42'],
  ['星湾领航员', 'Starbay Navigators', 'SBN', '#1b1f5e', '#f4d35e'],
  ['橡谷猎犬', 'Oakvale Hounds', 'OVH', '#5b3a1e', '#f0c48a'],
  ['沙洲毒蝎', 'Dunewick Scorpions', 'DWS', '#7a3e12', '#ffd166'],
  ['河口翠鸟', 'Rivermouth Kingfishers', 'RMK', '#006d77', '#83e8dc'],
  ['雷原风骑士', 'Thunderplain Stormriders', 'TPS', '#3c1d73', '#c7a6ff'],
  ['白塔狮鹫', 'Whitetower Griffins', 'WTG', '#6b1d2f', '#f1e3d3'],
  ['暗湖巨鲟', 'Darkmere Sturgeons', 'DMS', '#12343b', '#8fd3c1'],
  ['熔谷火凤', 'Caldera Phoenixes', 'CPX', '#a4161a', '#ffb703'],
  ['松林樵夫', 'Pinewood Axemen', 'PWA', '#1f4d2b', '#d9c27e'],
  ['石港舵手', 'Stonehaven Helmsmen', 'SHH', '#1d3557', '#e76f51'],
  ['极光驯鹿', 'Aurora Caribou', 'AUC', '#0f4c5c', '#9bf6c4'],
  ['琥珀胡蜂', 'Amberton Wasps', 'AMW', '#1c1c1c', '#ffbe0b'],
  ['银溪水獭', 'Silvercreek Otters', 'SCO', '#46627f', '#dfe7ee'],
  ['高原鼓手', 'Highmoor Drummers', 'HMD', '#5a189a', '#ff9e00'],
  ['月峡幻影', 'Moongorge Phantoms', 'MGP', '#22223b', '#c9ada7'],
  ['蓝坝电鳗', 'Bluedam Eels', 'BDE', '#023e8a', '#48f3ff'],
  ['枫城信使', 'Maplecross Couriers', 'MCC', '#b23a12', '#ffe5b4'],
  ['翡翠湾虎鲸', 'Jadebay Orcas', 'JBO', '#08415c', '#5be7a9'],
  ['玄岩犀牛', 'Basalt Rhinos', 'BSR', '#33373d', '#b8f35b'],
  ['晨曦哨兵', 'Dawnford Sentinels', 'DFS', '#8c2f5e', '#ffd6a5'],
  ['荒原赤狐', 'Wildmoor Foxes', 'WMF', '#7f2b0a', '#ff9f6b'],
  ['钟楼白嘴鸦', 'Belfry Rooks', 'BFR', '#2b2d42', '#ef6f8e'],
  ['南岬信天翁', 'Southcape Albatrosses', 'SCA', '#14539a', '#fff3b0'],
]

// biome-ignore format: a table
const FIRST: [string, string][] = [
  ['杰登', 'Jaden'], ['马库斯', 'Marcus'], ['西奥', 'Theo'], ['伊莱', 'Eli'], ['达蒙', 'Damon'], ['拉斐尔', 'Rafael'],
  ['科菲', 'Kofi'], ['卢卡', 'Luca'], ['欧文', 'Owen'], ['赛拉斯', 'Silas'], ['安德烈', 'Andre'], ['米洛', 'Milo'],
  ['乔纳斯', 'Jonas'], ['凯莱布', 'Caleb'], ['托比', 'Toby'], ['戴斯蒙', 'Desmond'], ['尼科', 'Nico'], ['艾萨克', 'Isaac'],
  ['怀亚特', 'Wyatt'], ['昆廷', 'Quentin'], ['菲利克斯', 'Felix'], ['阿马里', 'Amari'], ['布鲁诺', 'Bruno'], ['雨果', 'Hugo'],
  ['索伦', 'Soren'],
]

// biome-ignore format: a table
const LAST: [string, string][] = [
  ['哈罗韦尔', 'Harrowell'], ['索恩比', 'Thornbey'], ['考德威克', 'Calderwick'], ['范托尔', 'Vantoor'], ['梅里登', 'Merriden'],
  ['奥克霍斯特', 'Oakhorst'], ['布兰诺克', 'Brannock'], ['西尔文', 'Silvane'], ['邓马奇', 'Dunmarch'], ['凯斯特尔', 'Kestrell'],
  ['鲁克伍德', 'Rookwood'], ['阿什当', 'Ashdowne'], ['塔姆森', 'Tamsen'], ['韦克斯莫', 'Wexmoor'], ['拉克斯比', 'Larksby'],
  ['彭哈洛', 'Penhallow'], ['斯托兰德', 'Storland'], ['奎兰', 'Quillan'], ['贝拉莫', 'Bellamor'], ['科尔文', 'Corvane'],
  ['德雷哈特', 'Drayhart'], ['伊斯米尔', 'Eastmere'], ['芬莱特', 'Fenwright'], ['加洛兰', 'Galloran'], ['霍利斯克', 'Hollisk'],
  ['艾文霍', 'Ivenhall'], ['约尔维', 'Jorvey'], ['凯兰德', 'Kellander'], ['洛克米尔', 'Lochmere'], ['马洛温', 'Marlowin'],
  ['诺斯维克', 'Norswick'], ['奥斯特兰', 'Ostrand'], ['普莱德里', 'Pryderic'], ['雷文内尔', 'Ravenhall'], ['松德瓦', 'Sundvall'],
  ['塔罗比', 'Tarrowby'], ['乌尔维尔', 'Ulverell'], ['维斯特利', 'Vesterley'], ['惠特莫尔', 'Whitmoor'], ['亚罗温', 'Yarrowin'],
]

/**
 * Dealt out in turn, so ids 1 and 6 both get the first one.
 */
const POSITIONS = ['控球后卫', '得分后卫', '小前锋', '大前锋', '中锋']

/**
 * The rest element gathers the last two columns into the `colors` pair. Row order matters beyond
 * the ids, because players pick their team by place: the second player (`at` 1) takes `teams[11]`,
 * the Thunderplain Stormriders.
 */
export const teams: Team[] = TEAMS.map(([name, en, short, ...colors], at) => ({ id: at + 1, name, en, short, colors }))

/** 200 of them, spread evenly: five to a family name, six or seven to a team. */
export const players: Player[] = Array.from({ length: 200 }, (_, at) => {
  // Steps of 7 through 25 first names, moved on by 3 more after each 40 players. For `at` 41 that
  // is 287 + 3 = 290, and 290 % 25 = 15, Desmond; `at` 1 gives 7, Luca.
  const [first, firstEn] = FIRST[(at * 7 + Math.floor(at / 40) * 3) % FIRST.length]!
  // Comes round after 40, so `at` 1, 41, 81, 121 and 161 are all Thornbey. Their first names are
  // rows 7, 15, 23, 6 and 14, so no full name occurs twice; tables of another length could break
  // that.
  const [last, lastEn] = LAST[at % LAST.length]!
  return {
    id: at + 1,
    name: `${first}·${last}`,
    en: `${firstEn} ${lastEn}`,
    team: teams[(at * 11) % teams.length]!,
    number: (at * 13 + 3) % 100,
    position: POSITIONS[at % POSITIONS.length]!,
  }
})
