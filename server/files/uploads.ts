import { randomUUID } from 'node:crypto'
import type { Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { site } from '../core/site.ts'
import { userOfToken } from '../core/users.ts'

const LARGEST = 10 * 1024 * 1024
const MOST_FILES = 200

/** A file is what its first bytes say, whatever it is called. */
const TYPES: [type: string, ending: string, test: (head: string) => boolean][] = [
  ['image/jpeg', 'jpg', (head) => head.startsWith('\xff\xd8\xff')],
  ['image/png', 'png', (head) => head.startsWith('\x89PNG\r\n\x1a\n')],
  ['image/gif', 'gif', (head) => /^GIF8[79]a/.test(head)],
  ['image/webp', 'webp', (head) => head.startsWith('RIFF') && head.startsWith('WEBP', 8)],
]

const reply = (context: Context, status: number, message: string, data: unknown = null) =>
  context.json({ status, message, data })
const tooLarge = (context: Context) => reply(context, 400, '图片不能超过10M')

/** "upload/image", with or without the name of the form's field behind it. */
site.post('/api/upload/image/:field?', bodyLimit({ maxSize: LARGEST + 10_000, onError: tooLarge }), async (context) => {
  const { world } = context.var
  const token = context.req.header('x-token')?.replace(/^Bearer /, '') ?? ''
  if (!userOfToken(world, token)) return reply(context, 410000, '请登录')
  const form = await context.req.parseBody().catch(() => ({}))
  const file = Object.values(form).find((value): value is File => value instanceof File)
  if (!file) return reply(context, 400, '请选择图片')
  if (file.size > LARGEST) return tooLarge(context)
  const bytes = new Uint8Array(await file.arrayBuffer())
  const head = String.fromCharCode(...bytes.subarray(0, 16))
  const [type, ending] = TYPES.find(([, , test]) => test(head)) ?? []
  if (!type) return reply(context, 400, '仅支持 JPG、PNG、GIF 和 WebP 图片')

  const name = `${randomUUID()}.${ending}`
  world.files.set(name, { type, bytes })
  const [oldest] = world.files.keys()
  if (world.files.size > MOST_FILES) world.files.delete(oldest!)
  return reply(context, 200, '上传成功', { path: `/uploads/${name}` })
})

site.get('/uploads/:name', (context) => {
  const file = context.var.world.files.get(context.req.param('name'))
  if (!file) return context.notFound()
  return context.body(file.bytes, 200, {
    'content-type': file.type,
    'x-content-type-options': 'nosniff',
    'content-security-policy': "default-src 'none'; sandbox",
    'cache-control': 'private, max-age=86400',
  })
})
