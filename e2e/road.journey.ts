import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { World } from './support/world';

let world: World;
before(async () => {
  world = await World.open();
});
after(() => world.close());

/**
 * Signs in on a second phone, which gets all messages from the server, and checks that the text is
 * there once.
 */
async function secondPhoneSeesOnce(address: string, role: string, words: string): Promise<void> {
  const phone = await world.phone();
  await phone.signIn(address);
  await phone.openChat(role);
  await phone.sees(words);
  await phone.hears('Me', 0);
  const mine = await phone.bubblesOf('Me');
  assert.equal(mine.filter((text) => text.includes(words)).length, 1);
}

test('a new user signs in, chats with a role, and finds the messages after a reload', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.openChat('Noa');
  await phone.hears('Noa', 0);
  const greeting = (await phone.bubblesOf('Noa')).length;

  await phone.say('Hello! What are you reading?');
  await phone.sees('Hello! What are you reading?');
  await phone.page.getByLabel('Noa is typing').waitFor();
  await phone.hears('Noa', greeting);
  await phone.page.getByLabel('Noa is typing').waitFor({ state: 'detached' });
  const said = await phone.bubblesOf('Noa');
  assert(said.length > greeting);

  await phone.page.reload();
  await phone.sees('Hello! What are you reading?');
  assert.deepEqual(await phone.bubblesOf('Noa'), said);

  await phone.page.goto(world.url);
  await phone.page.getByRole('button', { name: /Noa/ }).first().waitFor();
});

test('messages written offline are sent when the network returns', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  await phone.openChat('Elias');
  await phone.hears('Elias', 0);
  const before = (await phone.bubblesOf('Elias')).length;

  await phone.context.setOffline(true);
  await phone.say('Written in a tunnel');
  await phone.sees('Written in a tunnel');
  await phone.sees('Waiting');

  await phone.context.setOffline(false);
  await phone.hears('Elias', before);
  await phone.page.getByText('Waiting', { exact: true }).waitFor({ state: 'detached' });

  await secondPhoneSeesOnce('ben@example.com', 'Elias', 'Written in a tunnel');
});

test('messages written offline are sent even if their chat is closed', async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openChat('Elias');
  await phone.hears('Elias', 0);
  const before = (await phone.bubblesOf('Elias')).length;

  await phone.context.setOffline(true);
  await phone.say('Left in a tunnel');
  await phone.sees('Waiting');
  await phone.press('Back');
  await phone.page.getByRole('tab', { name: 'Messages' }).waitFor();

  const upload = phone.page.waitForResponse(/batch-import/);
  await phone.context.setOffline(false);
  await upload;
  await secondPhoneSeesOnce('dora@example.com', 'Elias', 'Left in a tunnel');

  await phone.openChat('Elias');
  await phone.hears('Elias', before);
  assert.equal((await phone.bubblesOf('Me')).length, 1);
});

test('a second tab reports that the app is already open, and can take over', async () => {
  const phone = await world.phone();
  await phone.signIn('cleo@example.com');
  const tab = await phone.context.newPage();
  await tab.goto(world.url);
  await tab.getByRole('button', { name: 'Continue here' }).click();
  await phone.page.getByRole('button', { name: 'Continue here' }).waitFor();
  await tab.getByRole('button', { name: /Noa/ }).first().click();
  await tab.getByRole('textbox', { name: 'Message...' }).waitFor();
});
