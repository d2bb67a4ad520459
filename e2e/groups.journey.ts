import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import {
  type SimulatedPhoneInBrowser,
  readMessageRowText,
  TestBackendAndBrowser,
} from './support/world';

let world: TestBackendAndBrowser;
before(async () => {
  world = await TestBackendAndBrowser.open();
});
after(() => world.close());

const GROUP_NAME = 'Noa、Mika、Theo、Robin';
const GREETING_PATTERN = /You invited Noa、Mika、Theo/;
const SPEAKER_PATTERN = /^(Noa|Mika|Theo|Me)$/;

/** Opens the dialog for a new group from the list of chats and selects its members. */
async function selectMembers({ page }: SimulatedPhoneInBrowser): Promise<void> {
  await page.getByRole('button', { name: 'Add a contact' }).click();
  await page.getByRole('menuitem', { name: 'Create a group chat' }).click();
  for (const name of ['Noa', 'Mika', 'Theo']) await page.getByRole('checkbox', { name }).click();
}

const confirmSelectedMembers = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: 'OK (3/5)' }).click();

const openGroupChat = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByRole('button', { name: new RegExp(GROUP_NAME) }).click();

const waitUntilNobodyTypes = ({ page }: SimulatedPhoneInBrowser) =>
  page.getByLabel(`${GROUP_NAME} is typing`).waitFor({ state: 'detached' });

/**
 * Returns the messages from top to bottom, each with its sender. With `minTop`, only returns
 * messages below this vertical position.
 */
async function readGroupMessages(
  { page }: SimulatedPhoneInBrowser,
  minTop = -Infinity,
): Promise<string[]> {
  const rows = await page.getByRole('group', { name: SPEAKER_PATTERN }).all();
  const said = await Promise.all(
    rows.map(async (row) => ({
      text: `${await row.getAttribute('aria-label')}: ${await readMessageRowText(row)}`,
      top: (await row.boundingBox())?.y ?? 0,
    })),
  );
  return said
    .filter(({ top }) => top > minTop)
    .sort((a, b) => a.top - b.top)
    .map(({ text }) => text.replace(/\s+/g, ' '));
}

/** Shortens "Noa: Noa Hello! 21:05" to "Hello!". */
const removeSenderAndTime = (said = ''): string => said.replace(/^(\w+): \1 | \d\d:\d\d$/g, '');

/**
 * Waits until the group's number of unread messages has stopped growing, and returns the number.
 */
async function countUnread({ page }: SimulatedPhoneInBrowser): Promise<number> {
  const badge = page
    .getByRole('button', { name: new RegExp(GROUP_NAME) })
    .getByLabel(/^Unread messages: /);
  let count = '';
  for (let latest = await badge.innerText(); latest !== count; latest = await badge.innerText()) {
    count = latest;
    // Wait for longer than the pause between two messages of the members. Otherwise, the number may
    // still be growing.
    await page.waitForTimeout(4000);
  }
  return Number(count);
}

test('a new group greets the user, and a reload changes nothing', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('anna@example.com');
  await selectMembers(phone);
  await world.addFault({ path: '/v1/ai/text/check', status: 503, times: 0 });
  await confirmSelectedMembers(phone);
  await phone.waitForText('Creation failed. Please try again later.');
  await world.clearFaults();
  await phone.press('Back');
  await page.getByRole('tab', { name: 'Messages' }).waitFor();
  assert.equal(await page.getByRole('button', { name: new RegExp(GROUP_NAME) }).count(), 0);

  await selectMembers(phone);
  await confirmSelectedMembers(phone);
  await phone.waitForText(GREETING_PATTERN);
  // Reload before the greeting has arrived. The greeting must still arrive after the reload.
  await page.reload();
  await phone.waitForMoreMessages('Noa', 0);
  await waitUntilNobodyTypes(phone);
  const greeting = await readGroupMessages(phone);
  assert(greeting.length >= 3);
  assert(greeting.every((words) => !words.startsWith('Me')));

  await page.reload();
  await phone.waitForText(GREETING_PATTERN);
  assert.deepEqual(await readGroupMessages(phone), greeting);
  await phone.press('Back');
  const inList = page.getByRole('button', { name: new RegExp(GROUP_NAME) });
  // The list of chats shows only the first 30 characters of a message.
  await inList.getByText(removeSenderAndTime(greeting.at(-1)).slice(0, 30).trim()).waitFor();
});

test('messages that a group sends while its chat is closed arrive once and in order', async () => {
  const phone = await world.phone();
  const { page } = phone;
  await phone.signIn('ben@example.com');
  await selectMembers(phone);
  await confirmSelectedMembers(phone);
  await phone.waitForMoreMessages('Noa', 0);
  await waitUntilNobodyTypes(phone);

  await phone.sendMessage('Who bakes the bread?');
  await phone.sendMessage('And who catches the fish?');
  await phone.waitForText('And who catches the fish?');
  const answers = page.getByRole('group', { name: SPEAKER_PATTERN });
  await answers.nth((await answers.count()) + 1).waitFor();
  await phone.press('Back');
  const unread = await countUnread(phone);

  await openGroupChat(phone);
  await phone.composer.waitFor();
  const divider = page.getByText('New messages below');
  await divider.waitFor({ state: 'attached' });
  const newMessages = await readGroupMessages(phone, (await divider.boundingBox())?.y);
  assert.equal(newMessages.length, unread);

  await page.reload();
  await phone.composer.waitFor();
  await phone.waitForText(removeSenderAndTime(newMessages.at(-1)));
  assert.deepEqual((await readGroupMessages(phone)).slice(-unread), newMessages);
});

test('a group that was deleted on another device shows a message and disappears', async () => {
  const phone = await world.phone();
  await phone.signIn('cleo@example.com');
  await selectMembers(phone);
  await confirmSelectedMembers(phone);
  await phone.waitForMoreMessages('Noa', 0);

  const other = await world.phone();
  await other.signIn('cleo@example.com');
  await openGroupChat(other);
  await other.press('Chat settings');
  await other.press('Delete group');
  await other.press('Confirm');
  await other.waitForText('Group deleted');

  await phone.sendMessage('Are you still there?');
  await phone.waitForText('This group chat no longer exists');
  await phone.page.getByRole('tab', { name: 'Messages' }).waitFor();
  for (const { page } of [phone, other])
    assert.equal(await page.getByRole('button', { name: new RegExp(GROUP_NAME) }).count(), 0);
});
