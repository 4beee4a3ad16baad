/*
 * Ties each page's path to its title, bar and view. The paths are also written out elsewhere, as
 * `RECORDS` in useBlessing is, so a path changed here has to be changed there too.
 */
import type { Route } from '@/platform/pages'

const NIGHT = '#112d2f' // as the pages' upper halves

/**
 * `satisfies` checks each entry against `Route` and still keeps the exact paths as keys.
 */
export default {
  'pages/users/digTreasure/taskGoldYield': {
    title: '我的收益',
    bar: { buttons: [{ text: '规则说明' }] },
    // A function, not a component: the import starts when it is called, so listing a page here
    // doesn't load its code.
    view: () => import('./gold/GoldYield.vue'),
  },
  'pages/users/user_join_reward/index': { title: '我的一番赏', view: () => import('./JoinedDraws.vue') },
  'pages/users/user_join_reward/reward_list': { title: '获得的奖品', view: () => import('./WonPrizes.vue') },
  'pages/manghe/goodsDetail/singleImg': { title: '商品详情', bar: false, view: () => import('./PrizeGoods.vue') },
  // the praying-pet blessing box
  'pages/prayingPet/praying_pet': {
    bar: false,
    light: true,
    awaited: NIGHT,
    view: () => import('./pet/BlessingBox.vue'),
  },
  // the pet collection
  'pages/prayingPet/praying_pet_map': {
    bar: false,
    light: true,
    awaited: NIGHT,
    view: () => import('./pet/PetCollection.vue'),
  },
  'pages/prayingPet/praying_pet_purchase_record': { title: '购买记录', view: () => import('./pet/PetRecords.vue') },
  'pages/reward/card_book_collection': { title: '卡册收集', view: () => import('./CardBooks.vue') },
  'pages/reward/card_book_presented': { title: '赠送好友', view: () => import('./GiveCards.vue') },
  'pages/reward/reward': {
    title: '一番赏',
    bar: false,
    light: true,
    awaited: NIGHT,
    view: () => import('./PrizeDraw.vue'),
  },
} satisfies Record<string, Route>
