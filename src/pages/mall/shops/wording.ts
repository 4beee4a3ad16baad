/** "9999人关注", "1.23万人关注". */
export const followersOf = (count: number | string = 0): string =>
  `${Number(count) < 10_000 ? count : `${(Number(count) / 10_000).toFixed(2)}万`}人关注`
