/*
 * Checks that pickPictures drops unsupported formats before it cuts to the count: of a GIF and
 * three PNGs two PNGs remain, and both messages are joined by a line break.
 */
import { expect, test } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { pickPictures } from '@/platform/media'

test.each([
  [['image/png', 'image/png'], 2, undefined],
  [['image/gif', 'image/png'], 1, '不支持该图片格式，请选择其他图片'],
  [['image/png', 'image/png', 'image/png'], 2, '最多还能选择2张，其余图片未添加'],
  [
    ['image/gif', 'image/png', 'image/png', 'image/png'],
    2,
    '不支持该图片格式，请选择其他图片\n最多还能选择2张，其余图片未添加',
  ],
])('of %j two PNGs can be taken, and all that is left out is told', async (types, taken, said) => {
  const picking = pickPictures({ count: 2, formats: ['image/png'] })
  const input = document.querySelector('input')!
  // `files` can't be filled by a plain assignment of an array, so a property of the input's own
  // covers it.
  Object.defineProperty(input, 'files', { value: types.map((type) => new File(['x'], 'picture', { type })) })
  input.dispatchEvent(new Event('change'))
  expect(await picking).toHaveLength(taken)
  expect(dialogs.note?.text).toBe(said)
})
