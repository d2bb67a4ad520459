import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { type SimulatedPhoneInBrowser, TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

async function searchMessages({ page }: SimulatedPhoneInBrowser, words: string): Promise<void> {
  const field = page.getByRole('textbox', { name: 'Search local chat history' });
  await field.fill(words);
  await field.press('Enter');
}

test('search finds a message, and messages sent from the result also appear in the chat', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('sara@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);
  await phone.sendMessage('I moved into an old lighthouse');
  await phone.sendMessage('The stairs are steep');
  await phone.sendMessage('I have no neighbours');
  await phone.sendMessage('Please send me a sticker');
  // Wait for only one reply, because the role replies to all four messages together.
  const typing = page.getByLabel('Noa is typing');
  await typing.waitFor();
  await typing.waitFor({ state: 'detached', timeout: 90_000 });

  await phone.press('Chat settings');
  await phone.press('Search chat');
  await searchMessages(phone, '   ');
  await page.getByRole('button', { name: 'Transfer' }).waitFor();
  await searchMessages(phone, 'submarine');
  await phone.waitForText('No relevant results found');
  await searchMessages(phone, 'LIGHTHOUSE');
  const found = page.getByRole('button', { name: /I moved into an old lighthouse/ });
  await found.getByText('lighthouse', { exact: true }).waitFor();
  assert.equal(await found.count(), 1);

  await found.click();
  await page.waitForURL(/messageId=/);
  const said = page.getByRole('group', { name: 'Me' }).getByText('I moved into an old lighthouse');
  await said.filter({ visible: true }).waitFor();
  await phone.sendMessage('You can see the whole bay');
  await phone.waitForText('You can see the whole bay');

  await phone.press('Back');
  await found.waitFor();
  await phone.press('Back');
  await phone.press('Back');
  await phone.waitForText('You can see the whole bay');
  const mine = await phone.readMessages('Me');
  assert.equal(mine.filter((words) => words.includes('whole bay')).length, 1);
});
