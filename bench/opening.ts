import type { Page } from 'playwright-core';
import { FIRST_ROLE, LONG_CHAT_END, OPEN } from './app/names';
import { compare, type Figure, type Samples } from './figures';
import { preparePress, timeToOpen } from './paint';
import { watchScripts, watchScriptsUntilPaint } from './scripts';

/** The first ones fill the browser's caches, as they are for whoever has so many messages. */
const ROUNDS = 15;
const SLOW_ROUNDS = 5;
/** By then a person has found the chat to open. */
const LOOK = 2000;
/** The processor of a cheap phone takes so many times as long. */
const SLOWER = 4;

/** A slice of a bubble of the theme. */
const THEMED = '[style*="caramel_bear"]';

const measured = () => ({ time: [] as number[], script: [] as number[] });

/** Starts the app, beside a page that has next to nothing to do. */
async function measureStart(page: Page, url: string): Promise<Samples> {
  const start: Samples = { taken: [], floor: [] };
  for (let round = 0; round < ROUNDS; round += 1) {
    start.floor.push(await timeToOpen(page, `${url}/floor.html`));
    start.taken.push(await timeToOpen(page, url));
    // What the app still does then must not hold up the next start.
    await page.waitForTimeout(LOOK);
  }
  return start;
}

/** Starts the app and opens its longest chat, twice, beside the same messages drawn plainly. */
export async function measureOpening(page: Page, url: string): Promise<Figure[]> {
  // While a debugger is attached, scripts take twice as long to begin.
  const start = await measureStart(page, url);
  const watched = await watchScripts(page);
  const { read, session } = watched;
  const readUntilPaint = await watchScriptsUntilPaint(watched);
  const open = async (words: string, { time, script }: ReturnType<typeof measured>) => {
    const press = await preparePress(page.getByText(words, { exact: true }), LONG_CHAT_END);
    const before = await read();
    time.push(await press());
    script.push(readUntilPaint() - before);
  };

  async function measure(rounds: number) {
    const [plain, chat, themed] = [measured(), measured(), measured()];
    for (let round = 0; round < rounds; round += 1) {
      await page.goto(`${url}/floor.html?store`);
      await page.waitForTimeout(LOOK);
      await open(OPEN, plain);

      await timeToOpen(page, url);
      await page.waitForTimeout(LOOK);
      await open(FIRST_ROLE, chat);

      // Its bubbles are known by now.
      await page.locator(THEMED).last().waitFor();
      await page.goBack();
      await page.waitForTimeout(LOOK);
      await open(FIRST_ROLE, themed);
    }
    return { plain, chat, themed };
  }

  const { plain, chat, themed } = await measure(ROUNDS);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  const slow = await measure(SLOW_ROUNDS);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await session.detach();
  const times = (taken: number[]): Samples => ({ taken, floor: plain.time });
  const scripts = (taken: number[], floor = plain.script): Samples => ({ taken, floor });
  return [
    compare('start-up to the first row of the chat list', start, 1.7),
    compare('opening a chat of 10,000 messages', times(chat.time), 1.7),
    compare('opening it in bubbles of a theme', times(themed.time), 1.7),
    compare('script of opening it', scripts(chat.script), 1.7),
    compare('script of opening it in those bubbles', scripts(themed.script), 1.7),
    // The first chat is left out: after so short a look the app itself is still starting.
    compare('the same on a slow processor', scripts(slow.themed.script, slow.plain.script), 1.7),
  ];
}
