/*
 * Opens a merchant's storefront by handing its `mer_id` to `openPage`.
 */
import type { Id } from '@/api/endpoint'
import { openPage } from '@/platform/pages'

export const openShop = (mer_id: Id | undefined) => openPage('pages/tear_down_card/tear_down_card_shop', { mer_id })
