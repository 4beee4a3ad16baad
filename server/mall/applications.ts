/*
 * Takes applications of users who want to become merchants, lists them to their sender and lets a
 * control request decide the latest. They lie in one list per world, newest first, and the control
 * relies on that order. Status 0 is undecided, 1 passed and 2 refused.
 */
import { type ApplicationRecord, applyAsMerchant, getApplicationChoices, getApplications } from '../../src/api/mall.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { checkCode } from '../core/sms.ts'
import { slice } from '../core/world.ts'

/** Users who want to sell. */
const applications = slice('applications', (): (ApplicationRecord & { uid: number })[] => [])

/**
 * The position makes the id: 2 stands for the second entry, here and in the check of the form.
 * Moving entries would change what an id means.
 */
const CATEGORIES = ['球星卡拆卡', '二手单卡', '卡片周边', '评级代送']
const TYPES = ['旗舰店', '专营店', '个人店铺']
answer(getApplicationChoices, () => ({
  categories: CATEGORIES.map((category_name, index) => ({ merchant_category_id: index + 1, category_name })),
  types: TYPES.map((type_name, index) => ({ mer_type_id: index + 1, type_name })),
}))

answer(applyAsMerchant, ({ world, user }, form) => {
  const mer_name = String(form.enterprise_name ?? '').trim()
  if (!mer_name || mer_name.length > 30 || !form.user_name) throw refuse(400, '请填写完整的入驻信息')
  if (!CATEGORIES[Number(form.merchant_category_id) - 1]) throw refuse(400, '请选择商户分类')
  if (!form.images?.length || form.images.length > 10) throw refuse(400, '请上传营业执照及行业相关资质证明图片')
  // Only an undecided application blocks another; after a decision the user may apply again.
  const open = applications(world).some(({ uid, status }) => uid === user.uid && status === 0)
  if (open) throw refuse(400, '您有正在审核中的申请，请耐心等待')
  // Checked last, so a form refused for other reasons never gets as far as the code.
  checkCode(world, form.phone, 'intention', form.yanzhengma)
  const record = { mer_name, create_time: moment(world.now()), fail_msg: '', status: 0 }
  applications(world).unshift({ mer_intention_id: world.id('application'), uid: user.uid, ...record })
})

answer(getApplications, ({ world, user }, paging) => {
  const own = applications(world).filter(({ uid }) => uid === user.uid)
  // `uid` is there for the filter above and is taken out of what is sent.
  return { list: paged(own, paging).map(({ uid: _, ...record }) => record) }
})

/** POST /control/application { fail_msg? }: the latest one passes, or is refused with a reason. */
control('application', ({ world }, { fail_msg }) => {
  const [latest] = applications(world)
  if (!latest) throw new Error('Nobody has applied')
  // Any reason at all makes it a refusal; without one it passes and the message is emptied.
  Object.assign(latest, { status: fail_msg ? 2 : 1, fail_msg: String(fail_msg ?? '') })
})
