import type { Page } from 'playwright-core';
import { OPEN } from './app/names';
import { compare, type Figure } from './figures';
import { measureOpening } from './opening';
import { timeAfterPress, timeToOpen } from './paint';

const ROUNDS = 15;
/** Between two messages of a quick writer. */
const PAUSE = 500;

export const measurePages = async (page: Page, url: string): Promise<Figure[]> => [
  ...(await measureOpening(page, url)),
  ...(await measureSending(page, url)),
  await measureFirstLoad(page, url),
];

/** Writes in the chat that is open. */
async function timeSending(page: Page): Promise<number[]> {
  const times: number[] = [];
  for (let round = 1; round <= ROUNDS; round += 1) {
    const words = `Sent as number ${round}.`;
    await page.getByRole('textbox').fill(words);
    const button = page.getByRole('button', { name: 'Send', exact: true });
    times.push(await timeAfterPress(button, words));
    await page.waitForTimeout(PAUSE);
  }
  return times;
}

/** Then it looks for the messages in the database, and does the same where they are drawn plainly. */
async function measureSending(page: Page, url: string): Promise<Figure[]> {
  const taken = await timeSending(page);
  await page.goto(`${url}/floor.html?store`);
  await page.waitForFunction(() => window.bench);
  const stored = await page.evaluate(() => window.bench.countMessages('Sent as number %'));
  await page.getByText(OPEN, { exact: true }).click();
  const floor = await timeSending(page);
  return [
    compare('pressing send to the bubble', { taken, floor }, 1.7),
    { name: 'sent and not stored', value: ROUNDS - stored, unit: 'messages', limit: 0 },
  ];
}

/** What the browser fetches before it paints, beside what it does for an empty page. */
async function measureFirstLoad(page: Page, url: string): Promise<Figure> {
  const sizeOf = async (address: string) => {
    const painted = await timeToOpen(page, address);
    return page.evaluate((end) => {
      const fetched = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      return fetched
        .filter(({ startTime }) => startTime < end)
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize / 1000, 0);
    }, painted);
  };
  const floor = await sizeOf(`${url}/floor.html`);
  return { name: 'first load, compressed', value: await sizeOf(url), unit: 'kB', limit: 2 * floor };
}
