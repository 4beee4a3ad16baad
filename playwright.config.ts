import { execFileSync } from 'node:child_process'
import { defineConfig } from '@playwright/test'

const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
const port = Number(process.env.PORT) || 4174

export default defineConfig({
  testDir: 'e2e',
  outputDir: `test-results/${port}`, // copies run side by side
  fullyParallel: true,
  workers: 4,
  retries: 1, // a machine may stall for seconds; what passes only then is reported as flaky
  reporter: 'list',
  timeout: 60_000,
  webServer: {
    command: `npx vite preview --mode test --outDir ${process.env.DIST ?? 'dist-test'} --port ${port} --strictPort --bypass-lock`,
    port,
    reuseExistingServer: !process.env.CI,
  },
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    isMobile: true,
    actionTimeout: 8000,
    permissions: ['clipboard-read', 'clipboard-write'],
    launchOptions: { executablePath },
    trace: 'retain-on-failure',
  },
})
