/** Names of the entries in the key-value cache that several modules share. */
export const KEYS = {
  LOGIN_STATUS: 'LOGIN_STATUS_TOKEN',
  UID: 'UID',
  // Never written here, but read or cleared with the login: older versions may have left them
  USER_INFO: 'USER_INFO',
  EXPIRES_TIME: 'EXPIRES_TIME',
  STATE_R_KEY: 'roution_authorize_state',
  BACK_URL: 'login_back_url',
  PAY_FORM: 'pay_form',
  SPREAD: 'spread',
  CLIENT_ID: 'clientId',
  POPOVERS: 'popupDataList',
  // What one user is still to be told on the home tab
  PACKAGE_NOTICES: 'popupPackageDataList',
  HIT_NOTICES: 'popupRewardDataList',
  RANK_NOTICES: 'popupGetCouponData',
  CHICKEN_NOTICES: 'popupEatKunDataList',
  /** What the tab "我的" showed last. */
  MY_TAB: 'my_tab',
} as const
