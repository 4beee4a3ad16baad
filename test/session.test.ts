import { expect, test, vi } from 'vitest'
import { relaunch } from '@/platform/pages'
import { toLogin } from '@/services/session'

vi.mock('@/platform/pages', async (original) => ({
  ...(await original<object>()),
  relaunch: vi.fn(() => new Promise(() => {})), // the pages that are open take a moment to close
}))

test('several calls for a login open one login page', () => {
  for (let call = 0; call < 5; call += 1) toLogin()
  expect(relaunch).toHaveBeenCalledTimes(1)
})
