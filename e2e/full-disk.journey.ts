import { after, before, test } from 'node:test';
import { World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

test('a user whose browser has no room left is told so, and goes on', async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openChat('Noa');

  const browser = await phone.context.newCDPSession(phone.page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: world.url, quotaSize: 1 });
  // An open file has some room in advance.
  await phone.page.reload();
  await phone.composer.waitFor();
  await phone.say('Is there room for this?');
  await phone.sees(/^Storage is full/);
  await phone.sees('Is there room for this?');
});
