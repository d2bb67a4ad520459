import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Locator } from 'playwright-core';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const FAVORITES_PATH = '/v1/chat/messages/favorites/';

/** Opens the context menu of a message, and chooses "Favorites". */
async function addToFavorites({ page }: SimulatedPhoneInBrowser, message: Locator): Promise<void> {
  await message.click({ button: 'right' });
  const favoriteResponse = page.waitForResponse(
    (response) => response.url().includes(FAVORITES_PATH) && response.request().method() === 'POST',
  );
  await page.getByRole('menuitem', { name: 'Favorites' }).click();
  assert((await favoriteResponse).ok());
}

async function longPress(
  { context, page }: SimulatedPhoneInBrowser,
  target: Locator,
): Promise<void> {
  // `hover` waits until the element has stopped moving. Otherwise, `boundingBox` could return an
  // outdated position.
  await target.hover();
  const box = await target.boundingBox();
  assert(box);
  const finger = await context.newCDPSession(page);
  const touchPoints = [{ x: box.x + box.width / 2, y: box.y + box.height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await page.waitForTimeout(900);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('favorites can be found, copied and removed, and stay if the removal fails', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await phone.signIn('fay@example.com');
  await phone.openChat('Mika');
  await phone.sendMessage('The fern grew again');
  await phone.sendMessage('Now send me money');
  const transfer = page.getByRole('button', { name: /^Transfer/ });
  await transfer.waitFor();
  await phone.waitForText('Get yourself something sweet');
  await addToFavorites(phone, page.getByText('The fern grew again', { exact: true }));
  await addToFavorites(phone, transfer);

  await phone.press('Back');
  await phone.openMeTab();
  await phone.press('Favorites');
  const own = page.getByRole('button', { name: 'Details Me' });
  await own.waitFor();
  await page.getByRole('tab', { name: 'Transfer' }).click();
  await own.waitFor({ state: 'hidden' });
  await phone.waitForText('8.88');
  await page.getByRole('tab', { name: 'Text', exact: true }).click();
  await own.click();

  const words = page.getByText('The fern grew again').filter({ visible: true }).last();
  await page.getByRole('heading', { name: 'Details' }).waitFor();
  assert.doesNotMatch(decodeURIComponent(page.url()), /fern/);
  await longPress(phone, words);
  await phone.waitForText('Copied');
  assert.equal(await page.evaluate(() => navigator.clipboard.readText()), 'The fern grew again');
  await phone.press('Back');

  const removeFromFavorites = async () => {
    await own.click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Unfavorite' }).click();
    await phone.press('Unfavorite');
  };
  await world.addFault({ path: FAVORITES_PATH, method: 'DELETE', status: 503 });
  await removeFromFavorites();
  await phone.waitForText('Failed to unfavorite');
  // Wait, because buttons ignore another press for half a second.
  await page.waitForTimeout(500);
  await removeFromFavorites();
  await phone.waitForText('No favorites yet');
  await page.getByRole('tab', { name: 'All' }).click();
  await phone.waitForText('8.88');
  assert.equal(await own.count(), 0);
});
