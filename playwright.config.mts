import { defineConfig } from '@playwright/test';
import { findBrowser } from './test/page/browser.mts';

process.env.CHROMIUM_PATH = findBrowser(); // the workers inherit it, and its fonts

export default defineConfig({
  testDir: 'test/page',
  testMatch: '**/*.spec.mts',
  timeout: 120_000,
  expect: { timeout: 15_000 }, // on a busy machine the app's start alone can take five seconds
  retries: process.env.CI ? 2 : 0, // named as flaky then, and to be looked into
  workers: Number(process.env.PAGE_WORKERS ?? 4),
  reporter: [['list']],
  outputDir: 'node_modules/.cache/page-tests',
  use: {
    viewport: { width: 390, height: 844 },
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: process.env.CHROMIUM_PATH, args: ['--no-sandbox'] },
  },
});
