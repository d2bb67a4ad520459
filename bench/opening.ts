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

/** Starts the app and opens its longest chat, twice, beside the same messages drawn plainly, twice. */
export async function measureOpening(page: Page, url: string): Promise<Figure[]> {
  const scripts = await watchScripts(page);
  const { read, session } = scripts;
  const readUntilPaint = await watchScriptsUntilPaint(scripts);
  const open = async (words: string, { time, script }: ReturnType<typeof measured>) => {
    const press = await preparePress(page.getByText(words, { exact: true }), LONG_CHAT_END);
    const before = await read();
    time.push(await press());
    script.push(readUntilPaint() - before);
  };

  async function measure(rounds: number) {
    const start: Samples = { taken: [], floor: [] };
    const [plain, plainAgain, chat, themed] = [measured(), measured(), measured(), measured()];
    for (let round = 0; round < rounds; round += 1) {
      start.floor.push(await timeToOpen(page, `${url}/floor.html`));
      await page.goto(`${url}/floor.html?store`);
      await open(OPEN, plain);
      await page.goBack();
      await page.waitForTimeout(LOOK);
      await open(OPEN, plainAgain);

      start.taken.push(await timeToOpen(page, url));
      await page.waitForTimeout(LOOK);
      await open(FIRST_ROLE, chat);

      // Its bubbles are known by now.
      await page.locator(THEMED).last().waitFor();
      await page.goBack();
      await page.waitForTimeout(LOOK);
      await open(FIRST_ROLE, themed);
    }
    return { start, plain, plainAgain, chat, themed };
  }

  const quick = await measure(ROUNDS);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  const slow = await measure(SLOW_ROUNDS);
  await session.detach();
  const against = (
    name: string,
    figure: 'time' | 'script',
    taken: ReturnType<typeof measured>,
    floor: ReturnType<typeof measured>,
  ) => compare(name, { taken: taken[figure], floor: floor[figure] }, 1.7);
  const { start, plain, plainAgain, chat, themed } = quick;
  return [
    compare('start-up to the first row of the chat list', start, 1.7),
    against('opening a chat of 10,000 messages', 'time', chat, plain),
    against('opening it again, in bubbles of a theme', 'time', themed, plainAgain),
    against('script of opening it', 'script', chat, plain),
    against('script of opening it again', 'script', themed, plainAgain),
    // The first chat is left out: after so short a look the app itself is still starting.
    against('the same on a slow processor', 'script', slow.themed, slow.plainAgain),
  ];
}
