import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { openBrowser } from './browser';
import { measureReplies } from './replies';
import { exceedsLimit, printMeasurement } from './measurements';
import { measureFirstVisit } from './firstVisit';
import { measureLoadingAndChatting } from './pages';
import { measureScrolling } from './scrolling';
import { serveBenchmarkPages } from './serveBenchmarkPages';
import { measureMessageStore } from './store';

/** Name of the current measurement. Undefined when all measurements have finished. */
let currentMeasurement: string | undefined = 'startup';

// Terminating the browser may end this process without an error, so report an unfinished
// measurement here.
process.on('exit', () => {
  if (!currentMeasurement) return;
  console.error(`The benchmark ended during ${currentMeasurement}`);
  process.exitCode ||= 1;
});

async function main(): Promise<void> {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-bench-'));
  const { url, account, close } = await serveBenchmarkPages(folder);
  const browser = await openBrowser(path.join(folder, 'profile'));
  try {
    const [first] = browser.pages();
    if (!first) throw new Error('The browser has opened no page');
    const open = async (page: Page) => {
      await page.goto(`${url}/reference.html?store`);
      await page.waitForFunction(() => window.bench);
    };
    await open(first);
    await first.evaluate((signedIn) => window.bench.seed(signedIn), account);
    // Leave the page, because only one page at a time can open the message database.
    await first.goto('about:blank');
    for (const measure of [
      measureMessageStore,
      measureReplies,
      measureScrolling,
      measureLoadingAndChatting,
      measureFirstVisit,
    ]) {
      currentMeasurement = measure.name;
      // Use a new page for each measurement, because memory left over from the previous measurement
      // would slow the page down.
      const page = await browser.newPage();
      await open(page);
      const figures = await measure(page, url);
      await page.close();
      figures.forEach(printMeasurement);
      if (figures.some(exceedsLimit)) process.exitCode = 1;
    }
    currentMeasurement = undefined;
  } catch (error) {
    // Print the error first, because closing the browser may also fail.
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
