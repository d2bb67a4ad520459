import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { openBrowser } from './browser';
import { measureEngine } from './engine';
import { isOver, print } from './figures';
import { measurePages } from './pages';
import { measureScrolling } from './scrolling';
import { serve } from './serve';
import { measureStore } from './store';

async function main(): Promise<void> {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-bench-'));
  const { url, account, close } = await serve(folder);
  const browser = await openBrowser(path.join(folder, 'profile'));
  try {
    const [page] = browser.pages();
    if (!page) throw new Error('The browser has opened no page');
    await page.goto(`${url}/floor.html?store`);
    await page.waitForFunction(() => window.bench);
    await page.evaluate((signedIn) => window.bench.seed(signedIn), account);
    for (const measure of [measureStore, measureEngine, measureScrolling, measurePages]) {
      const figures = await measure(page, url);
      figures.forEach(print);
      if (figures.some(isOver)) process.exitCode = 1;
    }
  } finally {
    await browser.close();
    await close();
    fs.rmSync(folder, { recursive: true, force: true });
  }
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
