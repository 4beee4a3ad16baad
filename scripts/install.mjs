// Installs what is missing, so that one command is enough on a fresh machine. Needs nothing but Node.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const run = (command, args) => execFileSync(command, args, { stdio: 'inherit' })
const has = (command) => spawnSync('which', [command]).status === 0

/** The packages, when the lock file has changed since they were installed. */
export function installPackages() {
  const mark = 'node_modules/.installed-lock'
  const lock = readFileSync('package-lock.json', 'utf8')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return
  console.log('正在安装依赖……')
  run('npm', ['ci', '--no-audit', '--no-fund'])
  writeFileSync(mark, lock)
}

/** A browser for the tests, and a font that has Chinese characters. */
export function installBrowser() {
  const missing = []
  if (!process.env.CHROMIUM && !has('chromium')) missing.push('chromium')
  if (!has('fc-list') || !execFileSync('fc-list', [':lang=zh'], { encoding: 'utf8' }).trim())
    missing.push('fonts-noto-cjk')
  if (!missing.length) return
  if (!has('apt-get')) {
    if (!missing.includes('chromium')) return console.warn('No font with Chinese characters was found.')
    console.error('Please install Chromium or Chrome, and name its program in CHROMIUM.')
    process.exit(1)
  }
  console.log(`Installing ${missing.join(', ')} …`)
  const [command, ...before] = process.getuid?.() === 0 ? ['env'] : ['sudo', 'env']
  const apt = (...args) => run(command, [...before, 'DEBIAN_FRONTEND=noninteractive', 'apt-get', ...args])
  apt('update', '-qq')
  apt('install', '-y', '-qq', ...missing)
}
