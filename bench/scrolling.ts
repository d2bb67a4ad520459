import type { CDPSession, Locator, Page } from 'playwright-core';
import { MIXED_CHAT_ROLE_NAME, OLDEST_MIXED_MESSAGE_TEXT, PLAIN_LIST_ROUTE } from './app/names';
import {
  createRelativeMeasurement,
  type ComparedDurations,
  type Measurement,
} from './measurements';
import { createScriptTimer, type ScriptTimer } from './scripts';

const MEASUREMENT_COUNT = 7;
/** Seconds that it takes to scroll from one end of a list to the other. */
const SCROLL_DURATION_S = 3;

/** Pixels per turn of the mouse wheel. */
const WHEEL_DISTANCE = 3000;
const WHEEL_INTERVAL_MS = 150;

const SCREEN_CENTER = { x: 195, y: 400 };

/** Returns the scrollable element that contains the row. */
const findScrollContainer = (row: Locator) =>
  row.evaluateHandle((element) => {
    let list: Element = element;
    while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
    return list;
  });

/** Scrolls the list at a constant speed, independent of the machine's speed. */
async function scrollBy(session: CDPSession, distance: number): Promise<void> {
  await session.send('Input.synthesizeScrollGesture', {
    ...SCREEN_CENTER,
    yDistance: distance,
    speed: Math.round(Math.abs(distance) / SCROLL_DURATION_S),
    gestureSourceType: 'mouse',
  });
}

/**
 * Scrolls to one end of the list and back. Returns how long the page's scripts have run, in
 * milliseconds.
 */
async function timeScrolling({ read, session }: ScriptTimer, row: Locator): Promise<number> {
  const list = await findScrollContainer(row);
  const end = await list.evaluate((element) => element.scrollHeight - element.clientHeight);
  const start = await read();
  await scrollBy(session, -end);
  await scrollBy(session, end);
  const time = (await read()) - start;
  if (!(await row.isVisible())) throw new Error('The list did not return to its start');
  return time;
}

async function scrollToFirstMessage(page: Page, first: Locator): Promise<void> {
  await page.mouse.move(SCREEN_CENTER.x, SCREEN_CENTER.y);
  const deadline = Date.now() + 60_000;
  while (!(await first.isVisible())) {
    if (Date.now() > deadline)
      throw new Error(`The chat does not show "${OLDEST_MIXED_MESSAGE_TEXT}"`);
    await page.mouse.wheel(0, -WHEEL_DISTANCE);
    await page.waitForTimeout(WHEEL_INTERVAL_MS);
  }
}

/**
 * Measures how long the page's scripts run while the user scrolls through themed message bubbles of
 * every kind, compared with a list of plain texts.
 */
export async function measureScrolling(page: Page, url: string): Promise<Measurement[]> {
  const scripts = await createScriptTimer(page);
  const first = page.getByText(OLDEST_MIXED_MESSAGE_TEXT).last();
  const samples: ComparedDurations = { app: [], reference: [] };

  await page.goto(`${url}/reference.html?${PLAIN_LIST_ROUTE}`);
  await first.waitFor();
  for (let i = 0; i < MEASUREMENT_COUNT; i += 1)
    samples.reference.push(await timeScrolling(scripts, first));

  await page.goto(url);
  await page.getByText(MIXED_CHAT_ROLE_NAME).click();
  await scrollToFirstMessage(page, first);
  for (let i = 0; i < MEASUREMENT_COUNT; i += 1)
    samples.app.push(await timeScrolling(scripts, first));
  return [createRelativeMeasurement('scripts, scrolling 1,000 mixed messages', samples, 3)];
}
