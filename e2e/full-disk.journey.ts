import { after, before, test } from 'node:test';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

test("if the browser's storage is full, the user sees a message and can continue", async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openChat('Noa');

  const browser = await phone.context.newCDPSession(phone.page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: world.url, quotaSize: 1 });
  // Reload the page, because the quota does not apply to files that are already open.
  await phone.page.reload();
  await phone.composer.waitFor();
  await phone.sendMessage('Is there room for this?');
  await phone.waitForText(/^Storage is full/);
  await phone.waitForText('Is there room for this?');
});
