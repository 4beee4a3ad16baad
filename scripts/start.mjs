// npm start: the app together with its local server, on one port.
import { installPackages } from './install.mjs'

installPackages()
const { createServer } = await import('vite')
const args = process.argv.slice(2)
const host = args.includes('--host') ? true : 'localhost'
const server = await createServer({ server: { host } })
await server.listen()
const { local, network } = server.resolvedUrls
console.log(`
  Lumivex 已启动：${[...local, ...network].join('  ')}

  登录：手机号 13800000000，验证码 1234（或密码 lumivex123）；其他手机号首次登录会自动注册。
  手机访问：npm start -- --host
`)
