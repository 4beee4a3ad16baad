import { usePage } from '@/platform/pages'

/** What tells the two kinds of break apart on the pages of their sales. */
const KINDS = [
  {
    isLuckyBox: 0,
    titles: { search: '搜索搓卡名称', series: '拆卡系列', way: '拆卡方式' },
    detail: 'pages/cardList/card_details/index',
  },
  {
    isLuckyBox: 1,
    titles: { search: '搜索福盒名称', series: '拼团系列', way: '拼团方式' },
    detail: 'pages/cardList/card_details/fu_box_card_details',
  },
] as const

export const useSalesKind = () => KINDS[usePage().route.includes('fu_box') ? 1 : 0]
