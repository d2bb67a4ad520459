import { after, before, test } from 'node:test';
import { firefoxPath, launchFirefox } from './support/firefox';
import { TestBackendAndBrowser } from './support/world';

const skipReason = firefoxPath ? false : 'Firefox is not installed';

let world: TestBackendAndBrowser;
before(async () => {
  if (!skipReason) world = await TestBackendAndBrowser.open({}, [], launchFirefox);
});
after(() => world?.close());

test(
  'a new user signs in with Firefox, chats with a role, and finds the messages after a reload',
  { skip: skipReason },
  async () => {
    const phone = await world.phone();
    await phone.signIn('fiona@example.com');
    await phone.openChat('Mika');
    await phone.waitForMoreMessages('Mika', 0);
    const greeting = (await phone.readMessages('Mika')).length;
    await phone.sendMessage('Hello from another browser');
    await phone.waitForMoreMessages('Mika', greeting);
    await phone.page.reload();
    await phone.waitForText('Hello from another browser');
    await phone.waitForMoreMessages('Mika', greeting);
  },
);
