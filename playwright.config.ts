import { execFileSync } from 'node:child_process'
import { defineConfig } from '@playwright/test'

const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
const port = Number(process.env.PORT) || 4174
const address = `http://127.0.0.1:${port}` // without a network the name `localhost` can take five seconds to look up

export default defineConfig({
  testDir: 'e2e',
  outputDir: `test-results/${port}`, // copies run side by side
  fullyParallel: true,
  workers: 4,
  retries: 1, // what passes only then is reported as flaky
  reporter: 'list',
  timeout: 120_000,
  expect: { timeout: 15_000 }, // machines differ; what is right waits for nothing
  webServer: {
    command: `npx vite preview --mode test --outDir ${process.env.DIST ?? 'dist-test'} --host 127.0.0.1 --port ${port} --strictPort --bypass-lock`,
    url: address,
    reuseExistingServer: !process.env.CI,
  },
  use: {
    baseURL: address,
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    isMobile: true,
    actionTimeout: 20_000,
    serviceWorkers: 'block', // what a worker has kept would hide a missing file
    permissions: ['clipboard-read', 'clipboard-write'],
    // A camera and a microphone of the browser's own, which nobody has to allow.
    launchOptions: {
      executablePath,
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
    trace: 'retain-on-failure',
  },
})
