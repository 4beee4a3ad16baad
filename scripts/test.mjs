// npm test: everything that decides whether a change may land.
import { spawnSync } from 'node:child_process'
import { installBrowser, installPackages } from './install.mjs'

installPackages()
installBrowser()

const steps = [
  ['format and lint', 'biome', 'check', '--error-on-warnings'],
  ['types', 'vue-tsc'],
  ['unit tests', 'vitest', 'run'],
  ['release build', 'vite', 'build'],
  ['test build', 'vite', 'build', '--mode', 'test', '--outDir', 'dist-test'],
  ['browser tests', 'playwright', 'test'],
]
for (const [name, command, ...args] of steps) {
  const started = Date.now()
  console.log(`\n— ${name}`)
  const { status } = spawnSync('npx', ['--no-install', command, ...args], { stdio: 'inherit' })
  if (status !== 0) {
    console.log(`\n${name}: failed`)
    process.exit(1)
  }
  console.log(`${name}: ${((Date.now() - started) / 1000).toFixed(1)} s`)
}
console.log(`\n${steps.length} passed, 0 failed`)
