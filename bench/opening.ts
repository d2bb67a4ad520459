import type { Page } from 'playwright-core';
import { LONG_CHAT_ROLE_NAME, NEWEST_MESSAGE_TEXT, OPEN_LIST_LABEL } from './app/names';
import {
  createRelativeMeasurement,
  type ComparedDurations,
  type Measurement,
} from './measurements';
import { measureOpeningTime, preparePress } from './paint';
import { createPaintScriptTimer, createScriptTimer } from './scripts';

/**
 * Number of measurements. More than half of them run with warm browser caches, so the median
 * reflects warm caches.
 */
const MEASUREMENT_COUNT = 15;
const SLOW_MEASUREMENT_COUNT = 5;
/** Milliseconds that a user needs to find a chat in the list. */
const PAUSE_BEFORE_PRESS_MS = 2000;
/** Factor by which the browser's processor is slowed down, to simulate a cheap phone. */
const CPU_SLOWDOWN = 4;

/** Finds themed bubbles by the file name of their image. */
const THEMED_BUBBLE_SELECTOR = '[style*="caramel_bear"]';

const createEmptySamples = () => ({ time: [] as number[], script: [] as number[] });

/** Measures how long the app takes to start, compared with a minimal page. */
async function measureStart(page: Page, url: string): Promise<ComparedDurations> {
  const start: ComparedDurations = { app: [], reference: [] };
  for (let round = 0; round < MEASUREMENT_COUNT; round += 1) {
    start.reference.push(await measureOpeningTime(page, `${url}/reference.html`));
    start.app.push(await measureOpeningTime(page, url));
    // Let the app finish its background work, so that it does not slow down the next start.
    await page.waitForTimeout(PAUSE_BEFORE_PRESS_MS);
  }
  return start;
}

/**
 * Measures how long the app takes to start and to open its longest chat, compared with minimal
 * pages.
 */
export async function measureStartAndChatOpening(page: Page, url: string): Promise<Measurement[]> {
  // Measure the start first, because an attached debugger doubles the start time of scripts.
  const start = await measureStart(page, url);
  const watched = await createScriptTimer(page);
  const { read, session } = watched;
  const readUntilPaint = await createPaintScriptTimer(watched);
  const open = async (words: string, { time, script }: ReturnType<typeof createEmptySamples>) => {
    const press = await preparePress(page.getByText(words, { exact: true }), NEWEST_MESSAGE_TEXT);
    const before = await read();
    time.push(await press());
    script.push(readUntilPaint() - before);
  };

  async function measure(rounds: number) {
    const [plain, chat, themed] = [
      createEmptySamples(),
      createEmptySamples(),
      createEmptySamples(),
    ];
    for (let round = 0; round < rounds; round += 1) {
      await page.goto(`${url}/reference.html?store`);
      await page.waitForTimeout(PAUSE_BEFORE_PRESS_MS);
      await open(OPEN_LIST_LABEL, plain);

      await measureOpeningTime(page, url);
      await page.waitForTimeout(PAUSE_BEFORE_PRESS_MS);
      await open(LONG_CHAT_ROLE_NAME, chat);

      // Wait until the themed bubbles are visible, so that their images are cached for the
      // measurements.
      await page.locator(THEMED_BUBBLE_SELECTOR).last().waitFor();
      await page.goBack();
      await page.waitForTimeout(PAUSE_BEFORE_PRESS_MS);
      await open(LONG_CHAT_ROLE_NAME, themed);
    }
    return { plain, chat, themed };
  }

  const { plain, chat, themed } = await measure(MEASUREMENT_COUNT);
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  const slow = await measure(SLOW_MEASUREMENT_COUNT);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await session.detach();
  const times = (taken: number[]): ComparedDurations => ({ app: taken, reference: plain.time });
  const scripts = (taken: number[], reference = plain.script): ComparedDurations => ({
    app: taken,
    reference,
  });
  return [
    createRelativeMeasurement('start until the list of chats is visible', start, 1.7),
    createRelativeMeasurement('opening a chat of 10,000 messages', times(chat.time), 1.7),
    createRelativeMeasurement('opening it with themed bubbles', times(themed.time), 1.7),
    createRelativeMeasurement('scripts while opening it', scripts(chat.script), 1.7),
    createRelativeMeasurement('scripts with themed bubbles', scripts(themed.script), 1.7),
    // On a slow processor, use only the second opening of the chat in each round, because the app
    // is still starting during the first opening.
    createRelativeMeasurement(
      'scripts on a slow processor',
      scripts(slow.themed.script, slow.plain.script),
      1.7,
    ),
  ];
}
