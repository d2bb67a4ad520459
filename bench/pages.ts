import type { Page } from 'playwright-core';
import { LONG_CHAT_ROLE_NAME, OPEN_LIST_LABEL } from './app/names';
import {
  createRelativeMeasurement,
  type ComparedDurations,
  type Measurement,
} from './measurements';
import { measureStartAndChatOpening } from './opening';
import { measureOpeningTime, measureTimeAfterPress } from './paint';

const MEASUREMENT_COUNT = 5;
const MESSAGE_COUNT = 5;
/** Milliseconds between two messages of a fast typist. */
const TYPING_INTERVAL_MS = 500;
/** Milliseconds that a user reads before typing. */
const READING_MS = 2000;

export const measureLoadingAndChatting = async (
  page: Page,
  url: string,
): Promise<Measurement[]> => [
  ...(await measureStartAndChatOpening(page, url)),
  ...(await measureSending(page, url)),
  await measureFirstLoad(page, url),
];

/**
 * Measures how long a sent message takes to appear, alternately in the app and in a plain list.
 * Also checks that all messages were stored.
 */
async function measureSending(page: Page, url: string): Promise<Measurement[]> {
  const samples: ComparedDurations = { app: [], reference: [] };
  let sent = 0;
  const send = async (times: number[]) => {
    await page.waitForTimeout(READING_MS);
    for (let i = 0; i < MESSAGE_COUNT; i += 1) {
      const words = `Sent as number ${(sent += 1)}.`;
      await page.getByRole('textbox').fill(words);
      const button = page.getByRole('button', { name: 'Send', exact: true });
      times.push(await measureTimeAfterPress(button, words));
      await page.waitForTimeout(TYPING_INTERVAL_MS);
    }
  };
  for (let round = 0; round < MEASUREMENT_COUNT; round += 1) {
    await page.goto(`${url}/reference.html?store`);
    await page.getByText(OPEN_LIST_LABEL, { exact: true }).click();
    await send(samples.reference);
    await page.goto(url);
    await page.getByText(LONG_CHAT_ROLE_NAME, { exact: true }).click();
    await send(samples.app);
  }
  await page.goto(`${url}/reference.html?store`);
  await page.waitForFunction(() => window.bench);
  const stored = await page.evaluate(() => window.bench.countMessages('Sent as number %'));
  return [
    createRelativeMeasurement('from pressing Send to the bubble', samples, 2),
    {
      name: 'messages sent but not stored',
      value: samples.app.length - stored,
      unit: 'messages',
      limit: 0,
    },
  ];
}

/**
 * Measures the size of all files that load before the first paint, compared with a minimal page.
 */
async function measureFirstLoad(page: Page, url: string): Promise<Measurement> {
  const sizeOf = async (address: string) => {
    const painted = await measureOpeningTime(page, address);
    return page.evaluate((end) => {
      const fetched = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      return fetched
        .filter(({ startTime }) => startTime < end)
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize / 1000, 0);
    }, painted);
  };
  const reference = await sizeOf(`${url}/reference.html`);
  return {
    name: 'first load, compressed',
    value: await sizeOf(url),
    unit: 'kB',
    limit: 2 * reference,
  };
}
