/*
 * Supplies what the app reads to set itself up: the configuration record, the ways to pay, a
 * platform popup and the data on app versions. Each lives in its own slice with starting values,
 * so a world can be steered by changing the slice, and the handlers compute almost nothing. Three
 * of the answers send the stored object as it is, while the payment channels gain a few fixed
 * fields on the way out.
 */
import { type ConfigRecord, getconfig, getFullPlatformPops, type PlatformPopup } from '../../src/api/app.ts'
import { getconfigPayChannel } from '../../src/api/checkout.ts'
import { answer } from './endpoints.ts'
import { site } from './site.ts'
import { slice } from './world.ts'

/**
 * Fills three logo fields and the share picture. They stay separate fields in the record, so one
 * can be changed in a world without touching the others.
 */
const LOGO = '/static/images/login/new-logo.svg'

/** How the operator steers the running app; `/control/set` changes any field. */
export const configuration = slice(
  'config',
  (): Omit<ConfigRecord, 'not_mp_show_product_id'> => ({
    balance_func_status: '1',
    recharge_switch: '1',
    routine_logo: LOGO,
    site_logo: LOGO,
    login_logo: LOGO,
    site_name: 'Lumivex',
    share_title: 'Lumivex',
    share_info: '原封现拆，每一张都看得见',
    share_pic: LOGO,
    store_user_min_recharge: 18,
    yue_pay_status: '1',
    sys_intention_agree: '<p>入驻商家应提供真实有效的营业执照，并遵守平台的拆卡直播规范。</p>',
    mer_intention_open: '1',
    alipay_open: '1',
    weixin_open: '1',
    hide_mer_status: '0',
    mer_location: '',
    procudt_increase_status: '1',
    sys_extension_type: 0,
    not_sell_product_id: '',
    is_in_check_ad: '0',
    kj_wxWap_open: '1',
    kj_wxPub_open: '0',
    kj_wxApp_open: '0',
    kj_aliWap_open: '1',
    kj_aliApp_open: '0',
    kj_wxJs_open: '0',
    sxy_wxJs_open: '0',
    sxy_wxApp_open: '0',
    sxy_aliLife_open: '0',
    is_3d_static_open: '1',
    tempid: Object.fromEntries(
      [
        'ORDER_DELIVER_SUCCESS',
        'ORDER_PAY_SUCCESS',
        'ORDER_POSTAGE_SUCCESS',
        'ORDER_REFUND_NOTICE',
        'PRODUCT_INCREASE',
        'RECHARGE_SUCCESS',
        'USER_EXTRACT',
      ].map((kind) => [kind, `template-${kind.toLowerCase()}`]),
    ),
    service_domain: '/outside/service',
    service_platform: '1',
    official_mer_id: 65,
    pokemon_back_image: '/img/banner/祈福萌宠.svg',
    clear_mall_pic: '',
    qudou_rate: 1.3,
    surprise_manghe_id: 245,
    sys_buyers_instructions: [{ first: 0, second: 0 }],
    qudou_buy_amount_limit: 0,
    qudou_buy_rate: 500,
    new_user_manghe_id: 0,
    manghe_star_card_id: 0,
    talk_appid: '',
    original_box_product_id: 0,
    point_buy_rate: 100,
    mall_system_tip: {
      JTFXKLM: '复制整段打开Lumivex',
      SHAREDOMAIN: '',
      SCYMFHSM: '现货商品在付款后 48 小时内发出。',
      CKBDGZTIP: '榜单按本商品的购买份数排名，份数相同时先购买者在前，售罄后公布。',
      LVYFSJYSQWZID: '1589',
      SPFBSMPZ: '发布前请确认商品在您名下，描述与实物一致。审核通过后将在交换市场展示。',
      PROPUBXQ: '卖家确认后，双方通过微信自行约定交换与寄送，平台不参与交易，请注意核实。',
      FHHGWA: '福盒内容随机，请理性消费。未成年人禁止购买。',
      CKHGWA: '拆卡结果随机，请理性消费。未成年人禁止购买。',
      QFCWGZ:
        '1、每位用户首次祈福免费，之后按页面标价支付。\n2、每次祈福随机获得一支助威团，停留 24 小时，新的助威团会接替它。\n3、点亮全部图鉴，可兑换全收集奖励。\n4、助威团仅供陪伴，与拆卡、抽赏概率无关。',
      FHTIP: '申请发货后 48 小时内寄出，节假日顺延。',
      GFFHTIP: '官方仓库每日 16:00 前的申请当天寄出。',
      CJSMTIP:
        '每抽得到一张写有两支球队的卡密。本期售罄后公布获奖球队，持有者获得A赏或吃鸡票；本组全部开奖后，由吃鸡票决出吃鸡奖励。',
      GFGMTIP: '官方自营商品，原封现拆，全程直播。',
      KSGMTIP: '商品由入驻卡社提供，拆卡与发货由该卡社负责。',
      HZKSSM: '合作卡社均已通过资质核验并缴纳保证金。',
      WBTASKRULE: '完成每日任务可获得金币，金币可兑换指定商品。',
      FSGMTIP: '每抽结果即时揭晓，售出后不支持退换。',
      QDDK: '趣豆可抵扣部分金额，具体以结算页为准。',
      YFTS: '同一仓库的卡片合并发货只收一次运费。',
      THTIP: '提货后请在七天内确认收货。',
      VDT: '星卡盒内容随机，请理性消费。',
    },
    special_show_control: {
      is_hide_live_telecast: 0,
      is_hide_business: 0,
      is_real_name_btn: 0,
      is_hide_bless_pet: 0,
      is_hide_custom_service_btn: 0,
      is_hide_one_login: 0,
      rate_is_show: 1,
      pay_explain_is_show: 1,
    },
    div_power_list: [
      {
        is_open_erp: 1,
        talk_live_switch: '0',
        buy_manghe_1klimit_switch: 1,
        point_buy_220324_switch: 1,
        point_buy_zuhe_switch: 0,
        lyb_active_switch: 0,
      },
    ],
  }),
)

// The record goes out whole, so a changed field shows in the next answer. Many switches are the
// texts '0' and '1' while others are numbers; '0' is truthy in JavaScript, so code that reads such
// a switch has to compare it, and a new value should keep the type of the old one.
answer(getconfig, { guest: true }, ({ world }) => configuration(world))

/** Where a purchase can be paid: each opens the payment page, except for the balance. */
const payChannels = slice('payChannels', () => [
  { name: '支付宝', icon: 'public_icon_alipay', value: 'alipayWap', title: '' },
  { name: '微信支付', icon: 'public_icon_wechat_pay', value: 'YeeWxApp', title: '' },
  { name: '银行卡支付', icon: 'public_icon_bank', value: 'BankForm', title: '' }, // pays by a form
  { name: '点券支付', icon: 'public_icon_dq', value: 'balance', title: '可用点券:' },
])

// The added fields come after the spread and so win over a stored field of the same name: setting
// `payStatus` in the slice has no effect, and a channel is withdrawn by taking it out of the list.
// The spread also makes copies, which leaves the stored channels with their four fields. The value
// 'balance' has to keep its spelling, because `settle` compares the channel with it and leads
// other amounts above zero to the payment page.
answer(getconfigPayChannel, { guest: true }, ({ world }) =>
  payChannels(world).map((channel) => ({ ...channel, payStatus: 1, pay_remark: '', pay_limit: 0 })),
)

/**
 * Starts switched off, with no picture and no target, so turning it on usefully means setting
 * `pic` together with `enable_status`.
 */
const platformPopup = slice(
  'platformPopup',
  (): PlatformPopup => ({ enable_status: 0, pic: '', url: '', allow_close: 1 }),
)
// The popup is sent even while it is off; `enable_status` in the answer carries that state, so the
// app has to look at it rather than expect an empty reply.
answer(getFullPlatformPops, { guest: true }, ({ world }) => platformPopup(world))

/** What the app asks for at launch: no newer version, until `/control/set` says so. */
const update = slice('update', () => ({
  version_app_code: '265',
  ios_version_code: '265.0000',
  is_show_ver: 0,
  ios_update_content: '修复已知问题，体验更稳定。',
  version_ios_down_url: 'https://example.com/lumivex',
  ios_force_update: '0',
  agent_apk_url: '',
  version_android_down_url: 'https://example.com/lumivex.apk',
  android_update_content: '修复已知问题，体验更稳定。',
  apk_volume: '38.6',
  android_force_update: '0',
  android_is_hot_update: '0',
  android_hot_type: '',
  versioin_down_asset_url: '',
}))
// Registered on `site` directly instead of through `answer`, so the envelope with `status`,
// `message` and `data` is written out here, and the world is taken from the request context.
// Whatever puts `world` there must therefore have run before this handler.
site.get('/update', (context) => context.json({ status: 200, message: 'success', data: update(context.var.world) }))
