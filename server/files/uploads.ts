/*
 * Takes pictures in over two routes, keeps them in the map `world.files` and hands them out again
 * under `/uploads/`. The first route wants a user's `x-token`; the second wants a storage token
 * that `getQlyToken` gave out before. Both go through `keep`, which judges the bytes and settles
 * the name, so the name sent back may differ from the one asked for.
 */
import { randomUUID } from 'node:crypto'
import type { Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { getQlyToken } from '../../src/api/console.ts'
import { answer } from '../core/endpoints.ts'
import { site } from '../core/site.ts'
import { userOfToken } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

const LARGEST = 10 * 1024 * 1024
const MOST_FILES = 200

/** A file is what its first bytes say, whatever it is called. */
const TYPES: [type: string, ending: string, test: (head: string) => boolean][] = [
  ['image/jpeg', 'jpg', (head) => head.startsWith('\xff\xd8\xff')],
  ['image/png', 'png', (head) => head.startsWith('\x89PNG\r\n\x1a\n')],
  ['image/gif', 'gif', (head) => /^GIF8[79]a/.test(head)],
  ['image/webp', 'webp', (head) => head.startsWith('RIFF') && head.startsWith('WEBP', 8)],
]

/** Undefined for what is no picture. */
function keep(world: World, bytes: Uint8Array<ArrayBuffer>, name?: string): string | undefined {
  // One character per byte, codes 0 to 255, so the tests can compare bytes as text. Sixteen are
  // enough: the longest test, for WebP, ends with the twelfth byte.
  const head = String.fromCharCode(...bytes.subarray(0, 16))
  const [type, ending] = TYPES.find(([, , test]) => test(head)) ?? []
  if (!type) return undefined
  // A taken name is not overwritten: the newcomer gets a random one.
  const free = name && !world.files.has(name) ? name : `${randomUUID()}.${ending}`
  world.files.set(free, { type, bytes })
  // A Map keeps the order of insertion, so its first key is the oldest file: the 201st picture
  // pushes out the first.
  const [oldest] = world.files.keys()
  if (world.files.size > MOST_FILES) world.files.delete(oldest!)
  return free
}

const fileIn = (form: Record<string, unknown>) =>
  Object.values(form).find((value): value is File => value instanceof File)
const bytesOf = async (file: File) => new Uint8Array(await file.arrayBuffer())

/**
 * The status goes into the body, where 410000 fits as well; the HTTP status stays 200.
 */
const reply = (context: Context, status: number, message: string, data: unknown = null) =>
  context.json({ status, message, data })
const tooLarge = (context: Context) => reply(context, 400, '图片不能超过10M')

/** "upload/image", with or without the name of the form's field behind it. */
site.post('/api/upload/image/:field?', bodyLimit({ maxSize: LARGEST + 10_000, onError: tooLarge }), async (context) => {
  const { world } = context.var
  const token = context.req.header('x-token')?.replace(/^Bearer /, '') ?? ''
  if (!userOfToken(world, token)) return reply(context, 410000, '请登录')
  const form = await context.req.parseBody().catch(() => ({}))
  const file = fileIn(form)
  if (!file) return reply(context, 400, '请选择图片')
  // The body limit leaves 10,000 bytes for the form around the file, so a file slightly too large
  // gets this far and is measured here by itself.
  if (file.size > LARGEST) return tooLarge(context)
  const name = keep(world, await bytesOf(file))
  if (!name) return reply(context, 400, '仅支持 JPG、PNG、GIF 和 WebP 图片')
  return reply(context, 200, '上传成功', { path: `/uploads/${name}` })
})

// The object storage, which takes files from whoever brings a token

const storageTokens = slice('storageTokens', (): Record<string, number> => ({}))
const TOKEN_LIFE = 3_600_000
const largeFile = (context: Context) => context.json({ error: 'file too large' }, 413)

answer(getQlyToken, ({ world }) => {
  const token = randomUUID()
  storageTokens(world)[token] = world.now() + TOKEN_LIFE
  return { token }
})

site.post('/uploads/', bodyLimit({ maxSize: LARGEST + 10_000, onError: largeFile }), async (context) => {
  const { world } = context.var
  const form: Record<string, unknown> = await context.req.parseBody().catch(() => ({}))
  // `hasOwn` keeps a token such as "constructor" from finding something inherited. An unknown
  // token counts as run out at 0.
  const until = Object.hasOwn(storageTokens(world), String(form.token)) ? storageTokens(world)[String(form.token)]! : 0
  if (until < world.now()) return context.json({ error: 'bad token' }, 401)
  const file = fileIn(form)
  // Letters, digits, "_" and "-", then one dot and an ending: "a-1.png" passes, "a/b.png" doesn't
  // and ends in the 400 below.
  const wanted = /^[\w-]+\.\w+$/.exec(String(form.key))?.[0]
  const key = file && wanted && keep(world, await bytesOf(file), wanted)
  return key ? context.json({ key }) : context.json({ error: 'invalid file' }, 400)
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
