import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

test('settings survive a restart, and the nickname syncs to another phone', async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openMeTab();
  await phone.press('Robin');
  await phone.page.getByRole('button', { name: 'Nickname' }).click();
  await phone.page.getByRole('textbox', { name: 'Nickname' }).fill('Dora');
  await phone.press('Confirm');
  await phone.page.getByRole('button', { name: 'Nickname Dora' }).waitFor();
  await phone.press('Back');

  await phone.press('More');
  await phone.press('Dark mode');
  await phone.page.getByRole('radio', { name: 'Dark' }).click();
  await phone.press('Back');
  await phone.press('Language');
  await phone.page.getByRole('radio', { name: '日本語' }).click();
  await phone.press('OK');
  await phone.page.getByRole('button', { name: '言語' }).waitFor();

  await phone.page.reload();
  await phone.press('ダークモード');
  const isDark = () => document.documentElement.classList.contains('dark');
  assert(await phone.page.evaluate(isDark));

  const other = await world.phone();
  await other.signIn('dora@example.com');
  await other.openMeTab();
  await other.waitForText('Dora');
});

test('a sign-in whose moments fail to load can be retried without losing them', async () => {
  const address = 'emil@example.com';
  const phone = await world.phone();
  await phone.signIn(address);
  await phone.page.evaluate(() => localStorage.setItem('moments', '[{"id":"first"}]'));
  await phone.page.reload();
  await phone.openMeTab();
  await phone.press('More');
  await phone.press('Other');
  await phone.press('Moments backup');
  await phone.press('Back up to the cloud (recommended)');
  await phone.waitForText('Backed up to the cloud');

  const other = await world.phone();
  await other.requestSignInCode(address);
  await world.addFault({ path: '/v1/files/query/paginate', status: 503 });
  await other.page.getByLabel('Code', { exact: true }).fill(world.getSignInCode(address));
  const retry = other.page.getByRole('button', { name: 'Try again' });
  await retry.waitFor();
  assert.equal(await other.page.evaluate(() => localStorage.getItem('accessToken')), null);
  await world.clearFaults();
  await retry.click();
  await other.page.getByRole('tab', { name: 'Messages' }).waitFor();
  const moments = await other.page.evaluate(() => localStorage.getItem('moments'));
  assert.equal(moments, '[{"id":"first"}]');
});
