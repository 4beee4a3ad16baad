import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { newOrder, orderedBefore } from '../core/orders.ts'
import { users } from '../core/users.ts'
import type { DrawOrder } from '../draws/sales.ts'
import { groups } from './state.ts'

/** What people had paid for the draws that they had when the world began: one order for each. */
orderedBefore((world) =>
  groups(world).flatMap(({ box, group }) =>
    group.rounds.flatMap(({ draws, group_schedule_id }) =>
      draws
        .filter(({ uid }) => uid)
        .map(({ uid, time }) =>
          newOrder<DrawOrder>('draw', world, users(world)[uid]!, {
            product_id: box.product_id,
            product_type: PRODUCT_TYPE.chickenBox,
            schedule_id: group_schedule_id,
            num: 1,
            goods: box.price,
            pay: box.price,
            state: 'paid',
            channel: 'balance',
            created: time,
            paid: time,
          }),
        ),
    ),
  ),
)
