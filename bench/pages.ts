import type { Page } from 'playwright-core';
import { FIRST_ROLE, LONG_CHAT_END, OPEN } from './app/names';
import { compare, type Figure, FRAME, median, type Samples } from './figures';
import { timeAfterPress, timeToOpen } from './paint';

/** The first ones fill the browser's caches, as they are for whoever has so many messages. */
const ROUNDS = 15;
/** By then a person has found the chat to open. */
const LOOK = 2000;
/** Between two messages of a quick writer. */
const PAUSE = 500;

/** A slice of a bubble of the theme. */
const THEMED = '[style*="caramel_bear"]';

export async function measurePages(page: Page, url: string): Promise<Figure[]> {
  const start: Samples = { taken: [], floor: [] };
  const chat: Samples = { taken: [], floor: [] };
  const themed: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    start.floor.push(await timeToOpen(page, `${url}/floor.html`));
    await page.goto(`${url}/floor.html?store`);
    chat.floor.push(await timeAfterPress(page.getByText(OPEN), LONG_CHAT_END));

    start.taken.push(await timeToOpen(page, url));
    await page.waitForTimeout(LOOK);
    chat.taken.push(await timeAfterPress(page.getByText(FIRST_ROLE), LONG_CHAT_END));

    // Its bubbles are known by now.
    await page.locator(THEMED).last().waitFor();
    await page.goBack();
    await page.waitForTimeout(LOOK);
    themed.push(await timeAfterPress(page.getByText(FIRST_ROLE), LONG_CHAT_END));
  }
  return [
    compare('start-up to the first row of the chat list', start, 1.7),
    compare('opening a chat of 10,000 messages', chat, 1.7),
    compare('opening it in bubbles of a theme', { ...chat, taken: themed }, 1.7),
    ...(await measureSending(page, url)),
    await measureFirstLoad(page, url),
  ];
}

/** Sends in the chat that is open, and then looks for the messages in the database. */
async function measureSending(page: Page, url: string): Promise<Figure[]> {
  const times: number[] = [];
  for (let round = 1; round <= ROUNDS; round += 1) {
    const words = `Sent as number ${round}.`;
    await page.getByRole('textbox').fill(words);
    const button = page.getByRole('button', { name: 'Send', exact: true });
    times.push(await timeAfterPress(button, words));
    await page.waitForTimeout(PAUSE);
  }
  await page.goto(`${url}/floor.html?store`);
  await page.waitForFunction(() => window.bench);
  const stored = await page.evaluate(() => window.bench.countMessages('Sent as number %'));
  return [
    { name: 'pressing send to the bubble', value: median(times), unit: 'ms', limit: 2 * FRAME },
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
