/** Names of the entries in the key-value cache that several modules share. */
export const KEYS = {
  LOGIN_STATUS: 'LOGIN_STATUS_TOKEN',
  UID: 'UID',
  USER_INFO: 'USER_INFO',
  EXPIRES_TIME: 'EXPIRES_TIME',
  STATE_R_KEY: 'roution_authorize_state',
  BACK_URL: 'login_back_url',
  SPREAD: 'spread',
  CLIENT_ID: 'clientId',
  POPOVERS: 'popupDataList',
  PAY_FORM: 'pay_form',
} as const
