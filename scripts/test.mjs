// npm test: everything that decides whether a change may land.
import { spawnSync } from 'node:child_process'
import { installBrowser, installPackages } from './install.mjs'

installPackages()
installBrowser()

const steps = [
  ['format and lint', 'biome check --error-on-warnings'],
  ['types', 'vue-tsc'],
  ['unit tests', 'vitest run'],
  ['release build', 'vite build'],
  ['test build', 'vite build --mode test --outDir dist-test'],
  ['browser tests', 'playwright test'],
]
// The operator's server writes numbers as numbers or as texts. Trying the latter, too, takes three more minutes.
if (process.env.CI) steps.push(['browser tests, numbers as texts', 'playwright test', { TEXTS: '1' }])

for (const [name, command, settings] of steps) {
  const started = Date.now()
  console.log(`\n— ${name}`)
  const env = { ...process.env, ...settings }
  const { status } = spawnSync('npx', ['--no-install', ...command.split(' ')], { stdio: 'inherit', env })
  if (status !== 0) {
    console.log(`\n${name}: failed`)
    process.exit(1)
  }
  console.log(`${name}: ${((Date.now() - started) / 1000).toFixed(1)} s`)
}
console.log(`\n${steps.length} passed, 0 failed`)
