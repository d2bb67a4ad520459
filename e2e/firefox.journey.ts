import { after, before, test } from 'node:test';
import { firefoxPath, openFirefox } from './support/firefox';
import { World } from './support/world';

const skip = firefoxPath ? false : 'Firefox is not installed';

let world: World;
before(async () => {
  if (!skip) world = await World.open({}, [], openFirefox);
});
after(() => world?.close());

test(
  'a new user signs in with Firefox, chats with a role, and finds the messages after a reload',
  { skip },
  async () => {
    const phone = await world.phone();
    await phone.signIn('fiona@example.com');
    await phone.openChat('Mika');
    await phone.hears('Mika', 0);
    const greeting = (await phone.bubblesOf('Mika')).length;
    await phone.say('Hello from another browser');
    await phone.hears('Mika', greeting);
    await phone.page.reload();
    await phone.sees('Hello from another browser');
    await phone.hears('Mika', greeting);
  },
);
