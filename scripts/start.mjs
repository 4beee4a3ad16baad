// npm start: the app together with its local server, on one port.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages } from './install.mjs'

/** Browsers lend a camera to secure addresses only; this one they warn of, and take when they are told to. */
function certificate() {
  const folder = mkdtempSync(join(tmpdir(), 'lumivex-'))
  const [key, cert] = [join(folder, 'key.pem'), join(folder, 'cert.pem')]
  const made = ['-x509', '-newkey', 'rsa:2048', '-nodes', '-days', '30', '-subj', '/CN=Lumivex']
  try {
    execFileSync('openssl', ['req', ...made, '-keyout', key, '-out', cert], { stdio: 'ignore' })
    return { key: readFileSync(key), cert: readFileSync(cert) }
  } finally {
    rmSync(folder, { recursive: true })
  }
}

installPackages()
const { createServer } = await import('vite')
const args = process.argv.slice(2)
const host = args.includes('--host') ? true : 'localhost'
const https = args.includes('--https') ? certificate() : undefined
const server = await createServer({ server: { host, https } })
await server.listen()
const { local, network } = server.resolvedUrls
console.log(`
  Lumivex 已启动：${[...local, ...network].join('  ')}

  登录：手机号 13800000000，验证码 1234（或密码 lumivex123）；其他手机号首次登录会自动注册。
  开播：用 13600000000（极昼卡社）登录，「我的」→「开播列表」。
  手机访问：npm start -- --host；用手机摄像头开播再加 --https
`)
