import type { CDPSession, Locator, Page } from 'playwright-core';
import { MIXED_CHAT_START, MIXED_ROLE, PLAIN_LIST } from './app/names';
import { compare, type Figure, type Samples } from './figures';
import { watchScripts, type WatchedScripts } from './scripts';

const ROUNDS = 7;
/** Duration of scrolling from one end of a list to the other. */
const SECONDS = 3;

/** Distance and interval of strong turns of the mouse wheel, in pixels and milliseconds. */
const TURN = 3000;
const PAUSE = 150;

/** The center of the screen. */
const MIDDLE = { x: 195, y: 400 };

/** Returns the scrollable element that contains the row. */
const findList = (row: Locator) =>
  row.evaluateHandle((element) => {
    let list: Element = element;
    while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
    return list;
  });

/** Scrolls the list at a constant speed, independent of the machine's speed. */
async function turn(session: CDPSession, distance: number): Promise<void> {
  await session.send('Input.synthesizeScrollGesture', {
    ...MIDDLE,
    yDistance: distance,
    speed: Math.round(Math.abs(distance) / SECONDS),
    gestureSourceType: 'mouse',
  });
}

/** Scrolls to one end of the list and back. Returns the running time of the scripts. */
async function timeScrolling({ read, session }: WatchedScripts, row: Locator): Promise<number> {
  const list = await findList(row);
  const end = await list.evaluate((element) => element.scrollHeight - element.clientHeight);
  const start = await read();
  await turn(session, -end);
  await turn(session, end);
  const time = (await read()) - start;
  if (!(await row.isVisible())) throw new Error('The list did not return to its start');
  return time;
}

/** Scrolls up until the first message of the open chat is visible. */
async function readBack(page: Page, first: Locator): Promise<void> {
  await page.mouse.move(MIDDLE.x, MIDDLE.y);
  const deadline = Date.now() + 60_000;
  while (!(await first.isVisible())) {
    if (Date.now() > deadline) throw new Error(`The chat does not show "${MIXED_CHAT_START}"`);
    await page.mouse.wheel(0, -TURN);
    await page.waitForTimeout(PAUSE);
  }
}

/** Measures scrolling through themed bubbles of every kind, compared with plain text. */
export async function measureScrolling(page: Page, url: string): Promise<Figure[]> {
  const scripts = await watchScripts(page);
  const first = page.getByText(MIXED_CHAT_START).last();
  const samples: Samples = { taken: [], floor: [] };

  await page.goto(`${url}/floor.html?${PLAIN_LIST}`);
  await first.waitFor();
  for (let i = 0; i < ROUNDS; i += 1) samples.floor.push(await timeScrolling(scripts, first));

  await page.goto(url);
  await page.getByText(MIXED_ROLE).click();
  await readBack(page, first);
  for (let i = 0; i < ROUNDS; i += 1) samples.taken.push(await timeScrolling(scripts, first));
  return [compare('scripts, scrolling 1,000 mixed messages', samples, 3)];
}
