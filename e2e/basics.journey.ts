import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

/**
 * Signs in on a second phone, which gets all messages from the server, and checks that the text
 * appears exactly once.
 */
async function checkMessageOnSecondPhone(
  address: string,
  role: string,
  words: string,
): Promise<void> {
  const phone = await world.phone();
  await phone.signIn(address);
  await phone.openChat(role);
  await phone.waitForText(words);
  await phone.waitForMoreMessages('Me', 0);
  const mine = await phone.readMessages('Me');
  assert.equal(mine.filter((text) => text.includes(words)).length, 1);
}

test('a new user signs in, chats with a role, and finds the messages after a reload', async () => {
  const phone = await world.phone();
  await phone.signIn('anna@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);
  const greeting = (await phone.readMessages('Noa')).length;

  await phone.sendMessage('Hello! What are you reading?');
  await phone.waitForText('Hello! What are you reading?');
  await phone.page.getByLabel('Noa is typing').waitFor();
  await phone.waitForMoreMessages('Noa', greeting);
  await phone.page.getByLabel('Noa is typing').waitFor({ state: 'detached' });
  const said = await phone.readMessages('Noa');
  assert(said.length > greeting);

  await phone.page.reload();
  await phone.waitForText('Hello! What are you reading?');
  assert.deepEqual(await phone.readMessages('Noa'), said);

  await phone.page.goto(world.url);
  await phone.page.getByRole('button', { name: /Noa/ }).first().waitFor();
});

test("the browser's back button first closes an open sheet, and then the chat", async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('vera@example.com');
  await phone.openChat('Noa');
  await phone.press('Basic');
  const sheet = page.getByRole('heading', { name: 'Choose a model' });
  await sheet.waitFor();
  // The sheet starts to handle the browser's back button shortly after it opens, so wait.
  await page.waitForTimeout(500);
  await page.goBack();
  await sheet.waitFor({ state: 'detached' });
  await page.waitForTimeout(500);
  await phone.composer.waitFor();
  await page.goBack();
  await phone.composer.waitFor({ state: 'detached' });
});

test('messages written offline are sent when the network returns', async () => {
  const phone = await world.phone();
  await phone.signIn('ben@example.com');
  await phone.openChat('Elias');
  await phone.waitForMoreMessages('Elias', 0);
  const before = (await phone.readMessages('Elias')).length;

  await phone.context.setOffline(true);
  await phone.sendMessage('Written in a tunnel');
  await phone.waitForText('Written in a tunnel');
  await phone.waitForText('Waiting');

  await phone.context.setOffline(false);
  await phone.waitForMoreMessages('Elias', before);
  await phone.page.getByText('Waiting', { exact: true }).waitFor({ state: 'detached' });

  await checkMessageOnSecondPhone('ben@example.com', 'Elias', 'Written in a tunnel');
});

test('messages written offline are sent even if their chat is closed', async () => {
  const phone = await world.phone();
  await phone.signIn('dora@example.com');
  await phone.openChat('Elias');
  await phone.waitForMoreMessages('Elias', 0);
  const before = (await phone.readMessages('Elias')).length;

  await phone.context.setOffline(true);
  await phone.sendMessage('Left in a tunnel');
  await phone.waitForText('Waiting');
  await phone.press('Back');
  await phone.page.getByRole('tab', { name: 'Messages' }).waitFor();

  const upload = phone.page.waitForResponse(/batch-import/);
  await phone.context.setOffline(false);
  await upload;
  await checkMessageOnSecondPhone('dora@example.com', 'Elias', 'Left in a tunnel');

  await phone.openChat('Elias');
  await phone.waitForMoreMessages('Elias', before);
  assert.equal((await phone.readMessages('Me')).length, 1);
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
