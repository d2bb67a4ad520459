import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { chromium, type Page } from 'playwright-core';
import { findOrInstallChromium as findChromium } from '../scripts/findOrInstallChromium';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open({}, [], () =>
    chromium.launch({ executablePath: findChromium(), ignoreDefaultArgs: ['--hide-scrollbars'] }),
  );
});
after(() => world.close());

/** Counts the columns of a grid of radio buttons: the buttons in its first row. */
async function countRadioButtonColumns(page: Page, role: 'radio'): Promise<number> {
  const tiles = page.getByRole(role);
  await tiles.first().waitFor();
  const boxes = await Promise.all((await tiles.all()).map((tile) => tile.boundingBox()));
  return boxes.filter((box) => box?.y === boxes[0]?.y).length;
}

test('the app works with slow back navigation and with visible scroll bars', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.context.addInitScript(() => {
    const originalGo = history.go.bind(history);
    history.go = (steps) => void setTimeout(() => originalGo(steps), 400);
    history.back = () => history.go(-1);
  });
  await phone.signIn('otto@example.com');
  await phone.openChat('Mika');
  const role = new URL(page.url()).searchParams.get('id');
  // Wait for any pending navigation to finish. Otherwise, it would cancel `page.goto`.
  await page.waitForTimeout(1000);

  await page.goto(`${world.url}/chat/chat-bubble?id=${role}`);
  assert.equal(await countRadioButtonColumns(page, 'radio'), 3);
});
