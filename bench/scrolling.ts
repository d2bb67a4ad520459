import type { CDPSession, Locator, Page } from 'playwright-core';
import { MIXED_CHAT_START, MIXED_ROLE, PLAIN_LIST } from './app/names';
import { compare, type Figure, type Samples } from './figures';

const ROUNDS = 7;
/** Frames in which a list is scrolled from one end to the other. */
const FRAMES = 200;

/** Milliseconds for which the page's scripts have run so far. */
async function readScriptTime(session: CDPSession): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? NaN);
}

/** The list in which the row stands. */
const findList = (row: Locator) =>
  row.evaluateHandle((element) => {
    let list: Element = element;
    while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
    return list;
  });

/** Scrolls down and up again, so that every row comes into view and goes. */
async function timeScrolling(session: CDPSession, row: Locator): Promise<number> {
  const list = await findList(row);
  const start = await readScriptTime(session);
  await list.evaluate(async (element, frames) => {
    const end = element.scrollHeight - element.clientHeight;
    for (let i = 1; i <= 2 * frames; i += 1) {
      element.scrollTop = end * (1 - Math.abs(1 - i / frames));
      await new Promise(requestAnimationFrame);
    }
  }, FRAMES);
  return (await readScriptTime(session)) - start;
}

/** Goes back to the first message of the open chat, page by page. */
async function readBack(page: Page, first: Locator): Promise<void> {
  const list = await findList(page.getByText(/Mixed number/).last());
  await list.evaluate(async (element, words) => {
    const deadline = performance.now() + 60_000;
    while (!element.textContent?.includes(words)) {
      if (performance.now() > deadline) throw new Error(`The chat does not show "${words}"`);
      element.scrollTop = 0;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  }, MIXED_CHAT_START);
  await first.waitFor();
}

/** Messages of every kind in themed bubbles, beside as many rows of plain text. */
export async function measureScrolling(page: Page, url: string): Promise<Figure[]> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const first = page.getByText(MIXED_CHAT_START).last();
  const samples: Samples = { taken: [], floor: [] };

  await page.goto(`${url}/floor.html?${PLAIN_LIST}`);
  await first.waitFor();
  for (let i = 0; i < ROUNDS; i += 1) samples.floor.push(await timeScrolling(session, first));

  await page.goto(url);
  await page.getByText(MIXED_ROLE).click();
  await readBack(page, first);
  for (let i = 0; i < ROUNDS; i += 1) samples.taken.push(await timeScrolling(session, first));
  await session.detach();
  return [compare('script of scrolling 1,000 mixed messages', samples, 3)];
}
