/*
 * Lists the pages of the home area by address, with the look of their frame and the component that
 * fills them. The `view` entries are functions around a dynamic `import`, so a component is loaded
 * when its loader is called and not together with this table. `satisfies` checks the entries
 * against `Route` and still keeps the exact keys in the type.
 */
import type { Route } from '@/platform/pages'

/**
 * The keys are the addresses that `openPage` is called with elsewhere, so a key can't be renamed
 * here alone.
 */
export default {
  // the home tab
  'pages/home/home': { bar: false, light: true, fixed: true, view: () => import('./Home.vue') },
  'pages/card/index': {
    title: '卡社',
    bar: false,
    light: true,
    fixed: true,
    view: () => import('./shops/CardShops.vue'),
  },
  'pages/home_module/editor_recommend_list': {
    title: '小编推荐',
    bar: false,
    light: true,
    view: () => import('./search/EditorPicks.vue'),
  },
  // one highlight video
  'pages/home_module/highlights_video': {
    bar: false,
    light: true,
    fixed: true,
    background: '#000',
    view: () => import('./video/SingleVideo.vue'),
  },
  // search
  'pages/home_module/home_search': {
    bar: false,
    light: true,
    fixed: true,
    view: () => import('./search/SearchPage.vue'),
  },
  'pages/home_module/info_content': {
    title: '资讯正文',
    bar: { background: '#fff', divider: '#E5E5E5' },
    background: '#fff',
    // `openNews` leads here with an `article_id`.
    view: () => import('./articles/News.vue'),
  },
  // video highlights and articles
  'pages/home_module/information': {
    bar: false,
    light: true,
    fixed: true,
    view: () => import('./content/Information.vue'),
  },
  'pages/home_module/inquiry_price': { title: '单卡查价', view: () => import('./search/PriceInquiry.vue') },
  // the full-screen vertical video feed
  'pages/home_module/nvueVideo/nvueVideo': {
    bar: false,
    light: true,
    fixed: true,
    background: '#000',
    // `openVideo` leads here with a `video_id` and perhaps a `category_id`, after keeping the
    // videos its list already knows as a preview.
    view: () => import('./video/VideoFeed.vue'),
  },
  'pages/tear_down_card/splendid_moment': { title: '精彩瞬间', view: () => import('./shops/Highlights.vue') },
  'pages/tear_down_card/tdc_shop_captcha': { title: '工商资质', view: () => import('./shops/ShopCaptcha.vue') },
  'pages/tear_down_card/tdc_shop_license': { title: '商家营业执照', view: () => import('./shops/ShopLicence.vue') },
  // a merchant storefront
  'pages/tear_down_card/tear_down_card_shop': {
    bar: false,
    fixed: true,
    // `openShop` leads here with a `mer_id`.
    view: () => import('./shops/Storefront.vue'),
  },
  'pages/tear_down_card/tear_down_card_shopdetail': { title: '店铺详情', view: () => import('./shops/ShopDetail.vue') },
  // an article by id
  'pages/articleAll/article': {
    bar: { background: '#fff', divider: '#E5E5E5' },
    background: '#fff',
    view: () => import('./articles/Article.vue'),
  },
  'pages/merchant_center/merchant_center': {
    title: '商家展览馆',
    bar: false,
    light: true,
    refresh: 0,
    // The only entry of this table that sets `refresh`.
    view: () => import('./shops/Pavilion.vue'),
  },
  // rules, notices and agreements
  'pages/news_details/index': { title: '资讯详情', background: '#fff', view: () => import('./articles/Notice.vue') },
} satisfies Record<string, Route>
