import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { chromium, type Page } from 'playwright-core';
import { chromium as findChromium } from '../scripts/chromium';
import { World } from './support/world';

let world: World;
before(async () => {
  world = await World.open({}, [], () =>
    chromium.launch({ executablePath: findChromium(), ignoreDefaultArgs: ['--hide-scrollbars'] }),
  );
});
after(() => world.close());

/** How many of these stand beside each other in the first row. */
async function countColumns(page: Page, role: 'radio'): Promise<number> {
  const tiles = page.getByRole(role);
  await tiles.first().waitFor();
  const boxes = await Promise.all((await tiles.all()).map((tile) => tile.boundingBox()));
  return boxes.filter((box) => box?.y === boxes[0]?.y).length;
}

test('steps back that take their time and scroll bars that take room change nothing', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.context.addInitScript(() => {
    const go = history.go.bind(history);
    history.go = (steps) => void setTimeout(() => go(steps), 400);
    history.back = () => history.go(-1);
  });
  await phone.signIn('otto@example.com');
  await phone.openChat('Mika');
  const role = new URL(page.url()).searchParams.get('id');
  // A step that is still on its way would break the next visit off.
  await page.waitForTimeout(1000);

  await page.goto(`${world.url}/chat/chat-bubble?id=${role}`);
  assert.equal(await countColumns(page, 'radio'), 3);
});
