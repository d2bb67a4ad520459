import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { openBrowser } from './browser';
import { measureEngine } from './engine';
import { isOver, print } from './figures';
import { measureFirstVisit } from './firstVisit';
import { measurePages } from './pages';
import { measureScrolling } from './scrolling';
import { serve } from './serve';
import { measureStore } from './store';

/** What is being measured, until all is. */
let stage: string | undefined = 'the start';

// A browser that is told to stop takes the whole process along, before any error could be caught.
process.on('exit', () => {
  if (!stage) return;
  console.error(`Broken off in the middle of ${stage}`);
  process.exitCode ||= 1;
});

async function main(): Promise<void> {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-bench-'));
  const { url, account, close } = await serve(folder);
  const browser = await openBrowser(path.join(folder, 'profile'));
  try {
    const [first] = browser.pages();
    if (!first) throw new Error('The browser has opened no page');
    const open = async (page: Page) => {
      await page.goto(`${url}/floor.html?store`);
      await page.waitForFunction(() => window.bench);
    };
    await open(first);
    await first.evaluate((signedIn) => window.bench.seed(signedIn), account);
    // Only one page at a time has the messages.
    await first.goto('about:blank');
    for (const measure of [
      measureStore,
      measureEngine,
      measureScrolling,
      measurePages,
      measureFirstVisit,
    ]) {
      stage = measure.name;
      // What one of them leaves in a page's memory would slow down the next.
      const page = await browser.newPage();
      await open(page);
      const figures = await measure(page, url);
      await page.close();
      figures.forEach(print);
      if (figures.some(isOver)) process.exitCode = 1;
    }
    stage = undefined;
  } catch (error) {
    // Before the browser is closed, which may fail too.
    console.error((error as Error).message);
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
